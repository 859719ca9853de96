import type {Boards} from '@/database';
import {BoardsDao} from '@/database/operations';
import {openApp, stored, until, type TestApp} from '../../../../test/app';
import {BoardWatch} from './BoardWatch';

let app: TestApp;
beforeAll(async () => void (app = await openApp()));
afterAll(() => app.close());

test('who has left a large group while the phone was away is missing once its chat is opened', async () => {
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
  // As a server tells of a group whose people are too many for one answer.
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
