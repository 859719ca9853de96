import type {Boards} from '@/database';
import {serverNow} from '@/lib/serverClock';
import type {MuteRequest} from '@/store/actions/bodies';

/** How long one can mute, in minutes. */
export const muteOptions = [
  {text: '4 hours', value: 240},
  {text: '1 day', value: 1440},
  {text: '1 week', value: 10080},
  {text: 'Until turned off', value: 524160},
] as const;

/** Without minutes, or with some that lie back, the request to unmute. */
export function muteRequest(minutes = 0): MuteRequest {
  const end = new Date(serverNow());
  end.setMinutes(end.getMinutes() + minutes); // as the clock on the wall goes, over a change of summer time, too
  return {mute: end.getTime(), on: minutes > 0};
}

export const isMuted = ({notifications}: Pick<Boards, 'notifications'>) =>
  serverNow() < (notifications?.mute?.till ?? 0);
