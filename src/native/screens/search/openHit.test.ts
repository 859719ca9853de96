import {openBoard, tellNotOpened} from '@/components/board/openBoard';
import {fetchBoard} from '@/components/notifications/targets';
import {navigationRef} from '@/lib/navigationService';
import {openConversation, openPlace} from './openHit';

jest.mock('@/components/board/openBoard', () => ({openBoard: jest.fn(() => true), tellNotOpened: jest.fn()}));
jest.mock('@/components/notifications/targets', () => ({fetchBoard: jest.fn()}));
jest.mock('@/database/operations', () => ({BoardsDao: {getSingleBoard: async () => null}}));

let screen = 'search';
navigationRef.current = {getCurrentRoute: () => ({key: screen})} as never;

test('a result that loads slowly opens only if the user has not gone on meanwhile', async () => {
  const answers: ((board?: object) => void)[] = [];
  jest.mocked(fetchBoard).mockImplementation(() => new Promise(found => answers.push(found as never)));
  const chat = (id: string) => ({id, type: 'board', subType: 'groupChat'});
  const opened = () => jest.mocked(openBoard).mock.calls.map(([{id}]) => id);

  const taps = [openConversation(chat('a')), openPlace(undefined, 'b')];
  await new Promise(setImmediate);
  answers.reverse().forEach((answer, at) => answer({id: 'ba'[at]}));
  await Promise.all(taps);
  expect(opened()).toEqual(['b']);

  const tap = openConversation(chat('c'));
  await new Promise(setImmediate);
  screen = 'another chat';
  answers.at(-1)!();
  await tap;
  expect(opened()).toEqual(['b']);
  expect(tellNotOpened).not.toHaveBeenCalled();
});
