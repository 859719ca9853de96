import {useCallback, useRef, useState} from 'react';
import type {Boards} from '@/database';
import {platformToast} from '@/platform/toast';

/** Sends to one board; tells whether it went out. */
export type Send = (board: Boards) => Promise<boolean>;

/**
 * Which boards show "Sent": from the press on, so that a second tap finds it, until it turns out that nothing went out.
 * `isOnce`: a board that shows it takes no further press.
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
      // Why the last press sent nothing would stand beside "Sent".
      if (before === 0) platformToast.hide();
      count(1);
      if (!(await current.send(board))) count(-1);
    },
    [isOnce],
  );
  return {sent, press};
}
