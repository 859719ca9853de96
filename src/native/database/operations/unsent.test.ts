import {Q} from '@nozbe/watermelondb';
import {
  databaseManager,
  ResourceState,
  type Activities,
  type Boards,
  type Components,
  type Messages,
  type Posts,
} from '@/database';
import {BoardsDao, forgetEmptied, MessagesDao, PostsDao, SyncDao} from '@/database/operations';
import {threadQuery} from '@/screens/chats/list/threadQuery';
import {moment, noteAge} from '@/lib/responseAge';
import {emptyDatabases, rows} from '../../../../test/databases';
import {signIn} from '../../../../test/signIn';
import {storeDrafts} from './unsent';

const {DELETED, DRAFT, FAILED, SENT} = ResourceState;

const failed = {author: 'me', from: 'me', sentOn: 4000, createdOn: 4000, messageState: FAILED};
const part = (componentBody: string) => [{componentId: 'text', componentType: 'text', componentBody}];
const message = (id: string, boardId: string) => ({messageId: id, boardId, sentOn: 1, components: part(id)});
const post = (id: string, more = {}) => ({
  postId: id,
  boardId: 'room',
  postType: 'default',
  deliveredOn: 1,
  components: part(id),
  ...more,
});

const group = {id: 'group', type: 'groupChat', name: 'Trio', members: ['me', 'bo', 'cy'], isMember: true};
const direct = {id: 'direct', type: 'directChat', members: ['me', 'bo'], isMember: true};
const room = {id: 'room', type: 'discussion', name: 'News', isMember: true, access: 40};

const sync = (...boards: object[]) =>
  SyncDao.initialSync({msgBoardsData: {boards: boards as Boards[]} as never});
const draftIn = (id: string) => storeDrafts(databaseManager.active, [{id, text: 'Half a thought'}]);
const ids = async (table: string) => (await rows(table)).map(({id}) => id).sort();
const listed = async () => {
  const all = {id: 'everything'} as never;
  return (await threadQuery(databaseManager.active, all, 'all', 9).fetch()).map(({id}) => id).sort();
};

beforeEach(async () => {
  await emptyDatabases();
  await signIn('me');
  await sync(
    {...group, unreadCount: 2, messages: [message('m1', 'group')]},
    {...direct, messages: [message('m2', 'direct')]},
    {...room, posts: [post('p1', {deliveredOn: 2}), post('p2')]},
  );
});

test('boards that were deleted while the user was offline stay until their unsent messages are gone', async () => {
  const unsent = {...failed, components: part('Precious')};
  await MessagesDao.upsertNewMessage({...unsent, clientId: 'mine', board_id: 'group', boardId: 'group'});
  await PostsDao.upsertNewPost({
    ...unsent,
    clientId: 'own',
    postId: 'own',
    board_id: 'room',
    boardId: 'room',
  });
  await BoardsDao.deleteBoardBy_idList(['group', 'direct', 'room']);

  expect(await listed()).toEqual(['group', 'room']);
  expect(await rows<Boards>('Boards', Q.sortBy('id'))).toMatchObject([
    {id: 'group', name: 'Trio', boardState: DELETED, isMember: false, unreadCount: 0},
    {id: 'room', name: 'News', boardState: DELETED, isMember: false},
  ]);
  expect([await ids('Messages'), await ids('Posts')]).toEqual([['mine'], ['own']]);

  await MessagesDao.deleteUnsentMessage('mine');
  await forgetEmptied();
  expect(await ids('Boards')).toEqual(['room']);
  await BoardsDao.deleteBoardById('room');
  expect([await ids('Boards'), await ids('Posts')]).toEqual([[], []]);
});

test('a draft keeps its own deleted board, but no others', async () => {
  await draftIn('group');
  await BoardsDao.deleteBoardBy_idList(['group', 'direct', 'room']);
  expect(await listed()).toEqual(['group']);

  await sync({...group, name: 'Again'}); // the user was invited again
  const [board] = await rows<Boards>('Boards');
  expect(board).toMatchObject({id: 'group', name: 'Again', boardState: SENT, isMember: true});
});

test('a draft in a deleted room keeps none of its posts', async () => {
  await sync({...room, createdOn: 1, creator: 'bo'});
  expect(await ids('Posts')).toEqual(['p1', 'p2', 'room']);
  await draftIn('room');
  await BoardsDao.deleteBoardBy_idList(['room']);
  expect([await listed(), await ids('Posts')]).toEqual([['room'], []]);
});

test('a room that the user was removed from is listed as long as it has a draft or an unsent post', async () => {
  await BoardsDao.updateIsMemberStatus('room', false);
  expect(await listed()).not.toContain('room');
  await draftIn('p1');
  expect(await listed()).toContain('room');
  await storeDrafts(databaseManager.active, []);
  const mine = {...failed, clientId: 'own', postId: 'own', board_id: 'room', boardId: 'room'};
  await PostsDao.upsertNewPost({...mine, components: part('Precious')});
  expect(await listed()).toContain('room');
});

test('a deleted one-to-one chat is listed as long as it has a draft', async () => {
  await draftIn('direct');
  await BoardsDao.deleteBoardBy_id('direct');
  expect(await listed()).toContain('direct');
  await storeDrafts(databaseManager.active, []);
  expect(await listed()).not.toContain('direct');
});

test('a deleted post keeps its unsent comments, and nothing else', async () => {
  const comment = {parentId: 'p1', postType: 'comment', boardId: 'room', board_id: 'room'};
  await PostsDao.updatePosts([{...comment, postId: 'c1', createdOn: 2}]);
  await PostsDao.upsertNewPost({
    ...failed,
    ...comment,
    clientId: 'c2',
    postId: 'c2',
    components: part('Mine'),
  });
  const old = post('p1');
  noteAge(old, moment());
  await PostsDao.deletePost('p1');
  await BoardsDao.updateLastActivity('room');
  // p2 is now the room's last activity, which the chat list shows
  expect((await rows<Activities>('Activities')).map(({post: {id}}) => id)).toContain('p2');
  await PostsDao.deletePost('p2');
  const posts = async () => (await rows<Posts>('Posts')).map(({id, messageState}) => [id, messageState]);
  expect(await posts()).toEqual([
    ['p1', DELETED],
    ['c2', FAILED],
  ]);
  const texts = (await rows<Components>('Components')).map(({componentBody}) => componentBody);
  expect(texts).not.toContain('p1');
  await PostsDao.updatePosts([old]);
  expect(await posts()).toHaveLength(2);
  await PostsDao.deletePost('c2');
  await forgetEmptied();
  expect(await posts()).toEqual([]);
});

test('a deleted one-to-one chat with an unsent message becomes a new chat, even if the other person has started one', async () => {
  await MessagesDao.upsertNewMessage({
    ...failed,
    clientId: 'mine',
    board_id: 'direct',
    boardId: 'direct',
    components: part('Precious'),
  });
  await BoardsDao.deleteBoardBy_id('direct');
  const [kept] = (await rows<Boards>('Boards')).filter(({type}) => type === 'directChat');
  expect(kept).toMatchObject({id: 'direct', _id: '', boardState: DRAFT, isMember: true});
  expect(await listed()).toContain('direct');

  await sync({...direct, id: 'newer', messages: [message('m9', 'newer')]});
  expect(kept).toMatchObject({id: 'direct', _id: 'newer', boardState: SENT});
  expect(await ids('Boards')).toEqual(['direct', 'group', 'room']);
  const inIt = (await rows<Messages>('Messages')).filter(({board}) => board.id === 'direct');
  expect(inIt.map(({id}) => id).sort()).toEqual(['m9', 'mine']);
});
