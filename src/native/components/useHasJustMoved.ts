import {useRef} from 'react';
import {DOUBLE_TAP_MS} from '@/lib/sharedConstants';
import {useChange} from './useChange';

/**
 * Returns a function that tells whether the row of a list got another `index` a moment ago. Then ignore a tap on its
 * buttons, because the user has aimed at the row that was there before.
 */
export function useHasJustMoved(index?: number) {
  const movedAt = useRef(-Infinity);
  useChange(index, () => {
    movedAt.current = performance.now();
  });
  return () => performance.now() - movedAt.current < DOUBLE_TAP_MS;
}
