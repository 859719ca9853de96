import {useCallback, useRef, useState} from 'react';
import type {Boards} from '@/database';
import {platformToast} from '@/platform/toast';

/** Sends the chosen text, file or message to a board. Returns whether it has worked. */
export type Send = (board: Boards) => Promise<boolean>;

/**
 * Counts how often the user has sent to each board. A board with a count above 0 shows "Sent". The count
 * increases when "Send" is pressed, so that a double tap can be detected, and decreases if sending fails. If
 * `isOnce` is true, a board that shows "Sent" ignores further presses.
 */
export function useSending(send: Send, isOnce: boolean) {
  const [sent, setSent] = useState<ReadonlyMap<string, number>>(new Map());
  const latest = useRef({send, sent});
  latest.current.send = send;

  const press = useCallback(
    async (board: Boards) => {
      const {current} = latest;
      const count = (by: number) => {
        const sends = (current.sent.get(board.id) ?? 0) + by;
        setSent((current.sent = new Map(current.sent).set(board.id, sends)));
      };
      const before = current.sent.get(board.id);
      if (isOnce && before) return;
      // Hides the error message of the last attempt. It would contradict "Sent".
      if (before === 0) platformToast.hide();
      count(1);
      if (!(await current.send(board))) count(-1);
    },
    [isOnce],
  );
  return {sent, press};
}
