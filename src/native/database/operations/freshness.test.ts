import {Q} from '@nozbe/watermelondb';
import {
  databaseManager,
  ResourceState,
  type Activities,
  type BoardMembers,
  type BoardObject,
  type Boards,
  type MessageObject,
  type Messages,
  type Posts,
  type Workspaces,
} from '@/database';
import {upsertMessages} from '@/database/unused/writes';
import {BoardsDao, hold, MessagesDao, PostsDao, SyncDao, workspaceOps} from '@/database/operations';
import {ageOf, moment, noteAge} from '@/lib/responseAge';
import {emptyDatabases, rows} from '../../../../test/databases';
import {signIn} from '../../../../test/signIn';

const {SENDING, FAILED, SENT} = ResourceState;
const text = (componentBody: string) => ({componentId: 'text', componentType: 'text', componentBody});
const message = (messageId: string, time: number, more: MessageObject = {}): MessageObject => ({
  messageId,
  boardId: 'chat',
  from: 'bo',
  state: 'default',
  sentOn: time,
  deliveredOn: time,
  components: [text(messageId)],
  ...more,
});
const chat = (more: BoardObject = {}): BoardObject => ({
  id: 'chat',
  type: 'groupChat',
  name: 'Crew',
  sortTime: 1000,
  unreadCount: 0,
  members: ['me', 'bo', 'cy'],
  messages: [message('m1', 1000)],
  lastActivity: message('m1', 1000),
  ...more,
});

const board = async () => (await rows<Boards>('Boards', Q.where('_id', 'chat')))[0];
const stored = async (id: string) => (await rows<Messages>('Messages', Q.where('id', id)))[0];
const body = async (item: Messages | Posts) => (await item.components.fetch())[0]?.componentBody;
const previewed = async () => (await (await board()).lastActivity.fetch())?.message.id;

/** Marks this response as requested now, before everything that follows in the test. */
function requestedNow<T extends object>(answer: T): T {
  noteAge(answer, moment());
  return answer;
}
const sync = (boards: BoardObject[]) => SyncDao.initialSync({msgBoardsData: {boards}});

beforeEach(async () => {
  await emptyDatabases();
  await signIn('me');
  await sync([chat()]);
});

describe('an unsent edit', () => {
  test.each([SENDING, FAILED])(
    'of a message in the state %s keeps its text when the server sends the old one',
    async state => {
      const edited = {
        ...message('m1', 1000),
        isEdited: true,
        messageState: state,
        components: [text('Mended')],
      };
      const own = await MessagesDao.upsertNewMessage({...edited, clientId: 'm1', mentions: ['cy']});
      const copy = message('m1', 1000, {like: [{userId: 'bo'}], likeCount: 1, allRead: true});
      await MessagesDao.updateMessage(copy);
      await MessagesDao.updateMessages({messages: [copy]})();
      await upsertMessages({board_id: 'chat', messages: [copy]});
      await sync([chat({lastActivity: copy, messages: [copy]})]);
      expect(own).toMatchObject({
        messageState: state,
        isEdited: true,
        mentions: ['cy'],
        likeCount: 1,
        allRead: true,
      });
      expect(await body(own)).toBe('Mended');

      await MessagesDao.updateMessage({...copy, state: 'recalled', components: []});
      expect(own.state).toBe('recalled');
    },
  );

  test('of a post keeps its text, even if an event replaces the parts of the post', async () => {
    const room = {id: 'room', type: 'discussion', sortTime: 1};
    const post = {postId: 'p', boardId: 'room', sortTime: 5, deliveredOn: 5, components: [text('Typo')]};
    await sync([{...room, posts: [post]}]);
    const edit = {
      ...post,
      clientId: 'p',
      isEdited: true,
      components: [text('Mended')],
      linkPreviews: [{url: 'x'}],
    };
    const own = await PostsDao.upsertNewPost(edit);
    await PostsDao.updatePosts('room', [{...post, likeCount: 2}]);
    await PostsDao.updatePostComponenets({...post, likeCount: 3});
    await databaseManager.active.write(async () => undefined);
    expect(own).toMatchObject({messageState: SENDING, likeCount: 3, linkPreviews: [{url: 'x'}]});
    expect(await body(own)).toBe('Mended');
  });
});

test('an edit of a reply keeps the quoted message', async () => {
  const replyTo = {messageId: 'm0', boardId: 'chat'};
  await MessagesDao.updateMessage(message('m2', 2000, {replyTo}));
  const edit = {...message('m2', 2000), clientId: 'm2', isEdited: true, replyTo: null as any};
  expect((await MessagesDao.upsertNewMessage(edit)).replyTo).toEqual(replyTo);
});

test('a response does not undo changes by events or the user since its request', async () => {
  const old = requestedNow({boards: [chat({unreadCount: 2, name: 'Old', star: false, desc: 'New here'})]});
  const page = requestedNow({messages: [message('m1', 1000, {components: [text('old text')]})]});
  const list = requestedNow({members: [{id: 'me'}]});
  await BoardsDao.updateBoard({id: 'chat', type: 'groupChat', name: 'New', members: ['me', 'bo']});
  await BoardsDao.updateStarStatus('chat', true);
  await MessagesDao.updateMessage(message('m2', 2000), true);
  await MessagesDao.updateMessage(message('m1', 1000, {components: [text('new text')], likeCount: 1}));

  await SyncDao.initialSync({msgBoardsData: old});
  await MessagesDao.updateMessages({messages: page.messages})();
  await BoardsDao.updateBoardMembers('chat', list.members);
  // Two unread messages from the response, and one that has arrived since its request.
  expect(await board()).toMatchObject({name: 'New', star: true, unreadCount: 3, desc: 'New here'});
  expect(+(await board()).sortTime).toBe(2000);
  expect(await previewed()).toBe('m2');
  expect(await rows<BoardMembers>('BoardMembers', Q.where('member_board_id', 'chat'))).toHaveLength(2);
  expect(await body(await stored('m1'))).toBe('new text');
  expect((await stored('m1')).likeCount).toBe(1);

  const next = requestedNow({boards: [chat({sortTime: 2000, unreadCount: 1, name: 'Newest'})]});
  await SyncDao.initialSync({msgBoardsData: next});
  expect(await board()).toMatchObject({name: 'Newest', unreadCount: 1});
});

test('a response does not overwrite records that an event has created or confirmed since its request', async () => {
  const room = {id: 'room', type: 'discussion', name: 'Old'};
  const post = {postId: 'p', boardId: 'room', sortTime: 5, deliveredOn: 5};
  const answer = requestedNow({
    boards: [
      chat({name: 'Elsewhere', messages: [message('m2', 2000, {components: [text('old text')]})]}),
      {...room, desc: 'Known to the answer alone', posts: [{...post, components: [text('old post')]}]},
    ],
  });
  await BoardsDao.updateBoard({id: 'chat', type: 'groupChat', name: 'Crew'});
  await MessagesDao.updateMessage(message('m2', 2000, {components: [text('new text')]}));
  await BoardsDao.updateBoard({...room, name: 'New'});
  await PostsDao.updatePosts('room', [{...post, components: [text('new post')]}]);
  await SyncDao.initialSync({msgBoardsData: answer});
  expect((await board()).name).toBe('Crew');
  expect(await body(await stored('m2'))).toBe('new text');
  const [storedRoom] = await rows<Boards>('Boards', Q.where('_id', 'room'));
  expect(storedRoom).toMatchObject({name: 'New', desc: 'Known to the answer alone'});
  expect(await body((await rows<Posts>('Posts', Q.where('id', 'p')))[0])).toBe('new post');
});

test('an unread message counts once, even if it arrives twice, or a push message or sync has stored it first', async () => {
  const room = {id: 'room', type: 'discussion', sortTime: 1, unreadCount: 0};
  const post = (postId: string, time: number) => ({
    postId,
    boardId: 'room',
    sortTime: time,
    deliveredOn: time,
  });
  await sync([room]);
  const unread = async (id: string) => (await rows<Boards>('Boards', Q.where('_id', id)))[0].unreadCount;
  const receive = (at: number) => [
    PostsDao.updatePostWithWrite(post(`p${at}`, at), true),
    MessagesDao.updateMessage(message(`m${at}`, at), true),
  ];
  await Promise.all([...receive(5000), ...receive(5000)]);
  await Promise.all(receive(5000));
  expect([await unread('room'), await unread('chat')]).toEqual([1, 1]);

  await PostsDao.updatePostWithWrite(post('p6000', 6000));
  await MessagesDao.updateMessage(message('m6000', 6000));
  await Promise.all(receive(6000));
  expect([await unread('room'), await unread('chat')]).toEqual([2, 2]);

  const since = {sortTime: 7000, unreadCount: 3};
  await sync([
    {...room, ...since, lastActivity: post('p7000', 7000)},
    chat({...since, lastActivity: message('m7000', 7000)}),
  ]);
  await Promise.all(receive(7000));
  expect([await unread('room'), await unread('chat')]).toEqual([3, 3]);
});

test('replies in a new chat count as unread, even if the phone’s clock is ahead', async () => {
  const first = {clientId: 'here', from: 'me', sentOn: 9000, messageState: SENDING};
  const {nBoard, nMessage} = await BoardsDao.upsertNewBoard({
    id: 'here',
    clientId: 'here',
    type: 'groupChat',
    members: ['me', 'bo'],
    message: first,
    boardState: ResourceState.DRAFT,
  });
  await MessagesDao.updateBoardId({board: nBoard, message: nMessage, data: {id: 'server', createdOn: 3000}});
  await MessagesDao.updateMessage(message('answer', 4000, {boardId: 'server'}), true);
  expect(nBoard).toMatchObject({unreadCount: 1, sortTime: new Date(4000)});
});

test('a chat that the user reads during a sync stays read', async () => {
  const old = requestedNow({boards: [chat({unreadCount: 2})]});
  await BoardsDao.updateUnreadCount('chat', true);
  await SyncDao.initialSync({msgBoardsData: old});
  expect((await board()).unreadCount).toBe(0);
});

test('an older response changes neither the new name of a workspace nor a star that is still being sent', async () => {
  const ws = {id: 'ws', name: 'Old', isWSStarred: false};
  await workspaceOps.upsertWorkspaces([ws]);
  const late = requestedNow({ws: [{...ws}]});
  await workspaceOps.keepEdit('ws', {name: 'New'});
  await workspaceOps.starUnstarWs('ws', true);
  const [record] = await rows<Workspaces>('Workspaces');
  hold(record, 'isWSStarred');
  await SyncDao.initialSync({wsData: late});
  await SyncDao.initialSync({wsData: requestedNow({ws: [{...ws, name: 'New'}]})});
  expect(record).toMatchObject({name: 'New', isWSStarred: true});
});

test('an older response does not restore deleted messages and rooms', async () => {
  const room = {id: 'room', type: 'discussion', posts: [{postId: 'p', boardId: 'room'}]};
  await sync([room]);
  const old = requestedNow({boards: [chat(), room]});
  const later = () => requestedNow({boards: [chat(), room]});
  await MessagesDao.deleteMessageObject('m1');
  await BoardsDao.deleteBoardBy_id('room');
  await SyncDao.initialSync({msgBoardsData: old});
  await BoardsDao.updateBoard(old.boards[1]);
  expect([await stored('m1'), await rows('Posts'), await BoardsDao.isBoardAvailable('room')]).toEqual([
    undefined,
    [],
    false,
  ]);
  await SyncDao.initialSync({msgBoardsData: later()}); // the user was invited again
  expect(await BoardsDao.isBoardAvailable('room')).toBe(true);
});

test('a room that the user left stays stored if the same sync sends it as open to everybody', async () => {
  const room = {id: 'room', type: 'discussion'};
  await sync([room]);
  const left = requestedNow({boards: [{id: 'room', status: 'deleted'}]});
  const open = requestedNow({boards: [room]});
  await BoardsDao.deleteBoardBy_idList(['room'], ageOf(left));
  await SyncDao.initialSync({wsBoardsData: open});
  expect(await BoardsDao.isBoardAvailable('room')).toBe(true);
});

test('a recalled message never becomes readable again, even if it was not stored before', async () => {
  await MessagesDao.updateDeleteMessage({messageId: 'm1', deepRecalled: true});
  await MessagesDao.updateDeleteMessage({messageId: 'm2', deepRecalled: true}).catch(() => undefined);
  const copies = [message('m1', 1000, {likeCount: 1}), message('m2', 2000)];
  await MessagesDao.updateMessages({messages: copies})();
  for (const id of ['m1', 'm2'])
    expect(await stored(id)).toMatchObject({state: 'recalled', deepRecalled: true});
  expect((await stored('m1')).likeCount).toBe(1);
});

test('the event that clears a chat deletes older messages once, and becomes the last activity', async () => {
  const event = (time: number) =>
    message('cleared', time, {
      from: 'me',
      components: [{componentType: 'timeline', componentData: {eventType: 'board_clear_history'}}],
    });
  const ids = async () => (await rows('Messages', Q.where('board_id', 'chat'))).map(({id}) => id).sort();
  const page = requestedNow({messages: [message('m0', 500)]});
  await MessagesDao.updateMessage(message('m3', 3000));
  await MessagesDao.deleteMessageObject('m3');
  await MessagesDao.upsertNewMessage({
    ...message('', 900),
    clientId: 'own',
    board_id: 'chat',
    messageState: SENDING,
  });
  // This event is older than the chat's last activity, so it doesn't move the chat in the list.
  await MessagesDao.updateMessage(requestedNow(event(2000)));
  expect(await ids()).toEqual(['cleared', 'own']);
  expect(await previewed()).toBe('cleared');

  await MessagesDao.updateMessage(message('m4', 4000));
  await MessagesDao.updateMessage(event(5000));
  await MessagesDao.updateMessages({messages: page.messages})();
  expect(await ids()).toEqual(['cleared', 'm4', 'own']);
});

test('messages that arrive together are stored together, so the user’s own message does not wait long', async () => {
  const {active} = databaseManager;
  const batches = jest.spyOn(active, 'batch');
  const arriving = Array.from({length: 25}, (_, at) =>
    MessagesDao.updateMessage(message(`new${at}`, 2000 + at), true),
  );
  const own = await MessagesDao.upsertNewMessage({...message('', 9000), clientId: 'own', board_id: 'chat'});
  expect(own.id).toBe('own');
  expect(batches.mock.calls.length).toBeLessThan(4);
  await Promise.all(arriving);
  expect((await board()).unreadCount).toBe(25);
  expect(await previewed()).toBe('new24');
  batches.mockRestore();
});

test('a message is stored even if its chat was created just before it arrived', async () => {
  const first = MessagesDao.updateMessage(message('early', 2000));
  const made = BoardsDao.updateBoard({id: 'fresh', type: 'groupChat'});
  await Promise.all([first, made, MessagesDao.updateMessage(message('late', 2000, {boardId: 'fresh'}))]);
  expect(await stored('late')).toBeTruthy();
});

test('an empty id matches no message', async () => {
  const own = await MessagesDao.upsertNewMessage({...message('', 900), clientId: 'own', board_id: 'chat'});
  await MessagesDao.deleteMessageObject('');
  await expect(MessagesDao.updateDeleteMessage({})).rejects.toBe(false);
  expect(await stored('own')).toBe(own);
  expect(own.state).toBe('default');
});

test('a list of the wrong type affects only its own record', async () => {
  const wrong = 'none' as any;
  await sync([
    chat({id: 'odd', members: wrong, recentMembers: wrong, messages: wrong, lastActivity: null}),
    chat({id: 'odder', messages: [message('x', 1, {boardId: 'odder', to: wrong, components: wrong})]}),
    chat({name: 'Fine'}),
  ]);
  expect((await board()).name).toBe('Fine');
  expect(await rows('Boards')).toHaveLength(3);
});

test('a page of posts without changes does not notify observers', async () => {
  const post = {
    postId: 'p',
    boardId: 'room',
    postType: 'default',
    sortTime: 5,
    deliveredOn: 5,
    rcm: ['bo', 'cy'],
  };
  await sync([{id: 'room', type: 'discussion', sortTime: 5}]);
  const page = () => PostsDao.updatePosts('room', [{...post, components: [text('Hi')]}]);
  await page();
  const changed: string[] = [];
  const watching = databaseManager.active
    .withChangesForTables(['Boards', 'Posts', 'Activities', 'Members', 'Components'])
    .subscribe(changes => changed.push(...(changes ?? []).map(({record}) => record.table)));
  await page();
  expect(changed).toEqual([]);
  watching.unsubscribe();
});

test('a new chat is merged with its copy from the server, and keeps the data of both', async () => {
  const first = {
    clientId: 'here',
    from: 'me',
    sentOn: 400,
    messageState: SENDING,
    components: [text('Hello')],
  };
  const {nBoard, nMessage} = await BoardsDao.upsertNewBoard({
    id: 'here',
    clientId: 'here',
    type: 'groupChat',
    members: ['me', 'bo'],
    message: first,
    boardState: ResourceState.DRAFT,
  });
  const answer = message('m9', 9000, {boardId: 'server'});
  const members = [
    {id: 'me', access: 50},
    {id: 'bo', access: 25},
    {id: 'cy', access: 25},
  ];
  await sync([chat({id: 'server', access: 50, members, sortTime: 9000, messages: [], lastActivity: answer})]);
  await MessagesDao.updateBoardId({board: nBoard, message: nMessage, data: {id: 'server'}});
  expect(nBoard).toMatchObject({
    id: 'here',
    _id: 'server',
    access: 50,
    boardState: SENT,
    sortTime: new Date(9000),
  });
  const links = await rows<BoardMembers>('BoardMembers', Q.where('member_board_id', 'here'));
  expect(links.map(({memberId, access}) => [memberId, access]).sort()).toEqual([
    ['bo', 25],
    ['cy', 25],
    ['me', 50],
  ]);
  const [activity] = await rows<Activities>('Activities', Q.where('board_id', 'here'));
  expect(activity.message.id).toBe('m9');
});
