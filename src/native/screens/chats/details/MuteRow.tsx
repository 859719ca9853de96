import {useRef} from 'react';
import {isMuted, muteRequest} from '@/components/options/muteOptions';
import type {MuteRequest} from '@/store/actions/requestBodies';
import type {Boards} from '@/database';
import {MuteSheet} from '@/components/options/MuteSheet';
import {DetailRow} from '@/components/DetailRow';

/** A day back: no difference between the clocks of phone and server lets the mute go on. */
const ENDED = -1440;

/** Mutes a chat for as long as the user chooses, or ends that. The host sends the request. */
export function MuteRow({board, onMute}: {board: Boards; onMute: (request: MuteRequest) => void}) {
  const sheet = useRef<MuteSheet>(null);
  const mute = (minutes: number) => onMute(muteRequest(minutes));
  return (
    <>
      {isMuted(board) ? (
        <DetailRow icon="Mute" title="Unmute" onPress={() => mute(ENDED)} />
      ) : (
        <DetailRow icon="Un_Mute" title="Mute" onPress={() => sheet.current?.open(mute)} />
      )}
      <MuteSheet ref={sheet} />
    </>
  );
}
