import type {Boards} from '@/database';
import {noteMissed} from '@/database/operations/freshness';
import '@/store/store';
import {BoardAttention} from './BoardAttention';

jest.useFakeTimers();

test('what the user marks as unread stays that until they return; all else that is on screen is told as read', async () => {
  const board = {_id: 'board', unreadCount: 0} as Boards;
  let last = 'm1';
  const markRead = jest.fn();
  const attention = new BoardAttention({
    isFocused: () => true,
    board: () => board,
    lastItemId: async () => last,
    hasSeenAll: () => true,
    markRead,
  });
  const told = async (change: () => unknown) => {
    markRead.mockClear();
    change();
    await attention.markBoardAsSeen();
    return markRead.mock.calls.map(([, itemId]) => itemId);
  };
  const becomesUnread = () => (board.unreadCount = 1);

  expect(await told(() => {})).toEqual([]);
  expect(await told(becomesUnread)).toEqual([]);
  expect(await told(() => (last = 'm2'))).toEqual(['m2']);
  expect(await told(() => {})).toEqual([]);
  // An answer that was made before the server heard of it.
  expect(await told(() => noteMissed(board))).toEqual(['m2']);

  const returnsFor = (ms: number) => () => {
    attention.returned(true);
    jest.advanceTimersByTime(ms);
  };
  // On the way back to another screen, while something arrives.
  expect(await told(returnsFor(700))).toEqual([]);
  attention.left();
  expect(await told(returnsFor(1000))).toEqual(['m2']);
});
