import {tableNames, type Messages, type Posts} from '@/database';
import {BoardsDao, MessagesDao, PostsDao} from '@/database/operations';
import type {ReactionRequest} from '@/store/actions/requestBodies';
import {messageActions} from '@/store/actions/messages';
import {postActions} from '@/store/actions/posts';
import {store} from '@/store/store';
import {openApp, stored, text, until, type TestApp} from '../../../../test/app';

let app: TestApp;
beforeAll(async () => {
  app = await openApp();
});
afterAll(() => app.close());

const server = () => app.server.controls;
const {reactMessage} = messageActions;
const {reactPost, reactComment} = postActions;

interface Item {
  type: 'directChat' | 'discussion';
  isComment?: boolean;
  find: (id: string) => Promise<(Messages | Posts)[]>;
  /** Stores the item as an event would deliver it. */
  tell: (item: any) => Promise<unknown>;
  react: (boardId: string, id: string, postId: string, reaction: ReactionRequest) => any;
}
const message: Item = {
  type: 'directChat',
  find: messageId => stored<Messages>(tableNames.Messages, {messageId}),
  tell: item => MessagesDao.updateMessage(server().world.views.message(item, 'u-demo') as any),
  react: (boardId, messageId, _, reaction) => reactMessage({boardId, messageId}, reaction),
};
const post: Item = {
  type: 'discussion',
  find: postId => stored<Posts>(tableNames.Posts, {postId}),
  tell: item => PostsDao.updatePostWithWrite(server().world.views.post(item, 'u-demo') as any),
  react: (rId, postId, _, reaction) => reactPost({rId, postId}, reaction),
};
const comment: Item = {
  ...post,
  isComment: true,
  react: (rId, cId, postId, reaction) => reactComment({rId, postId, cId}, reaction),
};

test.each([
  ['message', message],
  ['post', post],
  ['comment', comment],
])('a %s keeps only the last reaction of each person, even on a slow connection', async (_, item) => {
  const {world} = server();
  const {organisation} = world;
  const mira = await app.as('mira');
  const board = [...organisation.boards.values()].find(
    ({type, members}) => type === item.type && members.has('u-demo') && members.has('u-mira'),
  )!;
  await BoardsDao.updateBoard(world.views.board(board, 'u-demo') as any);
  const place = `api/1.1/zv/boards/${board.id}`;
  const lastId = () => [...organisation.entries.keys()].at(-1)!;
  await mira.post(`${place}/${item === message ? 'messages' : 'posts'}`, {components: text('Cake at four')});
  const postId = lastId();
  if (item.isComment) await mira.post(`${place}/posts/${postId}/comments`, {components: text('And tea')});
  const id = lastId();
  const entry = organisation.entries.get(id)!;
  await item.tell(entry);
  const react = (reaction: ReactionRequest) => store.dispatch(item.react(board.id, id, postId, reaction));
  const [record] = await item.find(id);
  const liking = () => record.like?.map(({userId}) => userId).sort();

  // The first request is slow, and the user changes the reaction meanwhile.
  server().fail({path: '/actions', delayMs: 200});
  react({emotion: {add: 'sad'}});
  react({emotion: {add: 'like'}});
  const answered = () => server().requests.filter(({path, status}) => path.endsWith('/actions') && status);
  const before = answered().length;
  await until(() => answered().length === before + 2 && record.likeCount === 1);
  expect([entry.reactions.sad, entry.reactions.like]).toMatchObject([[], [{userId: 'u-demo'}]]);

  // Mira reacts after the server has made its response, but before the response arrives.
  const body = {emotion: world.views.emotion({...entry, reactions: {laugh: [{userId: 'u-demo', rAt: 1}]}})};
  server().fail({path: '/actions', delayMs: 200, body});
  react({emotion: {add: 'laugh'}});
  entry.reactions.like!.push({userId: 'u-mira', rAt: 2});
  await item.tell(entry);
  expect(liking()).toEqual(['u-demo', 'u-mira']);
  await until(() => record.laughCount === 1);
  expect([liking(), record.likeCount]).toEqual([['u-mira'], 1]);
});
