import type {Boards} from '@/database';
import {serverNow} from '@/lib/serverClock';
import type {MuteRequest} from '@/store/actions/requestBodies';

/** The durations to choose from, in minutes. */
export const muteOptions = [
  {text: '4 hours', value: 240},
  {text: '1 day', value: 1440},
  {text: '1 week', value: 10080},
  {text: 'Until turned off', value: 524160},
] as const;

/** Returns the request to mute a board. Without a positive number of minutes, it unmutes the board. */
export function muteRequest(minutes = 0): MuteRequest {
  const end = new Date(serverNow());
  // `setMinutes` uses local time, so "1 day" ends at the same time of day even if the clocks change
  end.setMinutes(end.getMinutes() + minutes);
  return {mute: end.getTime(), on: minutes > 0};
}

export const isMuted = ({notifications}: Pick<Boards, 'notifications'>) =>
  serverNow() < (notifications?.mute?.till ?? 0);
