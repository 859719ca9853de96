import type {Boards} from '@/database';
import {BoardsDao} from '@/database/operations';
import {openApp, stored, until, type TestApp} from '../../../../test/app';
import {BoardWatch} from './BoardWatch';

let app: TestApp;
beforeAll(async () => void (app = await openApp()));
afterAll(() => app.close());

test('opening the chat of a large group removes members who left while the phone was offline', async () => {
  const {id, members} = [...app.server.controls.world.organisation.boards.values()].find(
    ({name}) => name === 'Launch crew',
  )!;
  const people = [...members.keys()];
  await BoardsDao.updateBoardForGet({
    id,
    type: 'groupChat',
    isMember: true,
    members: [...people, 'gone'],
  } as any);
  // The server's response for a group with too many members to name them all.
  await BoardsDao.updateBoardForGet({id, members: people.slice(0, 1), membersCount: people.length} as any);
  const [board] = await stored<Boards>('Boards', {_id: id});
  const names = async () => (await board.members.fetch()).map(person => person.id);
  expect(await names()).toContain('gone');

  const watch = new BoardWatch();
  const ignore = () => {};
  await watch.follow(board.id, {onBoard: ignore, onMembers: ignore, onRecentMembers: ignore, onGone: ignore});
  await until(async () => !(await names()).includes('gone'));
  expect((await names()).sort()).toEqual(people.sort());
  watch.stop();
});
