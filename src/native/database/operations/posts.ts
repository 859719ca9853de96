import {Q, type Database, type Model} from '@nozbe/watermelondb';
import type {Clause} from '@nozbe/watermelondb/QueryDescription';
import type {Observable} from 'rxjs';
import {timeUuid, uuid} from '@/lib/ids';
import {present} from '@/lib/lists';
import {databaseManager} from '../databaseManager';
import type {Boards, Components, Posts} from '../models';
import {ResourceState, tableNames} from '../tableNames';
import type {PostObject} from '../types';
import {recountBadges} from './badges';
import {prepareBoardChanges, type BoardChange} from './boardActivity';
import {preparePostComponents} from './componentRecords';
import {peopleOfItem, prepareUpsertContacts} from './contacts';
import {
  changeFirst,
  fetchIn,
  groupBy,
  inBackground,
  postIdentity,
  prepareCreate,
  prepareDestroy,
  prepareLink,
  prepareUpdate,
  trueOrFail,
  writeBatch,
  type Values,
} from './writing';
import type {OutgoingPost} from './payloads';
import {findUniquePosts, postValues, prepareUpsertPosts} from './postRecords';
import {
  REACTION_TYPES,
  reactionValues,
  reminderValues,
  type ReactionRecord,
  type ScheduledReminder,
} from './reactions';

/** A post event may say that an edit left the post's own content alone. */
type ReceivedPost = PostObject & {isMetaUpdated?: boolean};

/** A post written on this device as a whole one. Its sort time and commenters come with the server's copy. */
function normalised(post: OutgoingPost): OutgoingPost {
  const newId = timeUuid();
  return {
    ...post,
    postId: post.postId || newId,
    clientId: post.clientId || newId,
    ...Object.fromEntries(REACTION_TYPES.map(type => [type, post[type] || []])),
    linkPreviews: post.linkPreviews || [],
    messageState: post.messageState || ResourceState.SENDING,
    components: post.components?.map(part =>
      part.componentId === 'timelineevent' ? {...part, componentId: uuid()} : part,
    ),
    sortTime: undefined,
    rcm: undefined,
  };
}

/** Prepares a post or comment written or edited on this device, with its people and parts. */
export async function prepareUpsertNewPost(
  database: Database,
  outgoing: OutgoingPost,
): Promise<{postRecord: Posts; objects: Model[]}> {
  const post = normalised(outgoing);
  const {clientId: id = '', postId = ''} = post;
  const [stored] = await database
    .get<Posts>(tableNames.Posts)
    .query(Q.or(Q.where('id', id), Q.where('postId', postId)))
    .fetch();
  const parts = await preparePostComponents(database, [
    {postId: stored?.id ?? id, components: post.components},
  ]);
  if (stored) return {postRecord: prepareUpdate(stored, postValues(post)), objects: parts};

  const author = prepareLink(database, tableNames.Members, post.author, 'author_post_id', id);
  const from = prepareLink(database, tableNames.Members, post.from, 'from_post_id', id);
  const links = {id, board_id: post.board_id, author_id: author?.id, from_id: from?.id};
  return {
    postRecord: prepareCreate<Posts>(database, tableNames.Posts, {...postValues(post), ...links}),
    objects: present([author, from, ...parts]),
  };
}

const sortTimeOf = ({sortTime}: PostObject) => (sortTime ? +new Date(sortTime) : 0);
const newestOf = (posts: ReceivedPost[]) =>
  posts.reduce((newest, post) => (sortTimeOf(post) > sortTimeOf(newest) ? post : newest));

interface BoardEffects {
  incrementUnread?: boolean;
  updateSortTime?: boolean;
}

/** What the newest of the posts changes on its board. An older page leaves the board's place in lists alone. */
function boardChange(
  board: Boards,
  posts: ReceivedPost[],
  {incrementUnread = false, updateSortTime = true}: BoardEffects,
): BoardChange {
  const newest = newestOf(posts);
  const delivered = newest.deliveredOn ? +new Date(newest.deliveredOn) : 0;
  const isComment = newest.postType === 'comment';
  const isLatest = (delivered || sortTimeOf(newest) || Date.now()) >= +(board.sortTime ?? 0);
  const moves = updateSortTime && isLatest;
  const values: Values = {};
  if (delivered && !isComment) {
    if (moves) values.sortTime = delivered;
    if (incrementUnread) values.unreadCount = board.unreadCount + 1;
  }
  const isActivity = moves && (!isComment || newest.isMetaUpdated === false);
  return {
    board,
    values: Object.keys(values).length ? values : undefined,
    activity: isActivity ? {post_id: postIdentity(newest)} : undefined,
  };
}

const boardsOf = (database: Database, postsByBoard: Map<string, PostObject[]>) =>
  fetchIn<Boards>(database, tableNames.Boards, '_id', [...postsByBoard.keys()]);

/** The people of all posts, and the posts of those boards that are stored. */
const preparePosts = async (
  database: Database,
  postsByBoard: Map<string, PostObject[]>,
  boards: Boards[],
) => [
  ...(await prepareUpsertContacts(database, [...postsByBoard.values()].flat().flatMap(peopleOfItem))),
  ...(await prepareUpsertPosts(
    database,
    boards.map(({id, _id}) => ({boardId: id, posts: postsByBoard.get(_id)})),
  )),
];

/** The stored parts of those posts that bring parts of their own, if only an empty list. */
async function prepareDestroyParts(database: Database, boardId: string, posts: PostObject[]) {
  const ids = findUniquePosts({posts})
    .filter(({components}) => components)
    .map(postIdentity);
  const stored = await fetchIn<Posts>(database, tableNames.Posts, 'id', ids, Q.where('boardId', boardId));
  const parts = await fetchIn<Components>(
    database,
    tableNames.Components,
    'post_id',
    stored.map(({id}) => id),
  );
  return parts.map(prepareDestroy);
}

/** Stores the server's posts, listed by the server id of their board, and moves the boards with them. */
async function storePosts(
  postsByBoard: Map<string, ReceivedPost[]>,
  effects: BoardEffects = {},
  prepareFirst: (database: Database) => Promise<Model[]> = async () => [],
): Promise<void> {
  if (![...postsByBoard.values()].some(posts => posts?.length)) throw {message: 'No Posts'};
  const database = databaseManager.active;
  try {
    await writeBatch(database, async () => {
      const boards = await boardsOf(database, postsByBoard);
      return [
        ...(await prepareFirst(database)),
        ...(await preparePosts(database, postsByBoard, boards)),
        ...(await prepareBoardChanges(
          database,
          boards.map(board => boardChange(board, postsByBoard.get(board._id)!, effects)),
        )),
      ];
    });
  } finally {
    recountBadges(database);
  }
}

const byBoard = (posts?: PostObject[] | null) => groupBy(posts ?? [], ({boardId}) => boardId ?? '');

/** Stores the server's posts: those of one board, or a list that may span several. */
function updatePosts(posts: ReceivedPost[]): Promise<void>;
function updatePosts(
  boardId: string,
  posts: ReceivedPost[],
  incrementUnread?: boolean,
  updateSortTime?: boolean,
): Promise<void>;
function updatePosts(
  boardIdOrPosts: string | ReceivedPost[],
  posts: ReceivedPost[] = [],
  incrementUnread = false,
  updateSortTime = true,
): Promise<void> {
  if (typeof boardIdOrPosts !== 'string') return storePosts(byBoard(boardIdOrPosts));
  return storePosts(new Map([[boardIdOrPosts, posts]]), {incrementUnread, updateSortTime});
}

const change = async (postId: string, values: Values): Promise<void> =>
  void (await changeFirst(tableNames.Posts, 'postId', postId, values));

const destroyWhere = (...conditions: Clause[]) =>
  trueOrFail(async () => {
    const database = databaseManager.active;
    await writeBatch(database, async () =>
      (
        await database
          .get<Posts>(tableNames.Posts)
          .query(...conditions)
          .fetch()
      ).map(prepareDestroy),
    );
  });

export const PostsDao = {
  prepareUpsertNewPost,
  updatePosts,

  /** Stores a post or comment that was just written or edited here, before it is sent. */
  async upsertNewPost(post: OutgoingPost): Promise<Posts> {
    const database = databaseManager.active;
    let stored!: Posts;
    await writeBatch(database, async () => {
      const {postRecord, objects} = await prepareUpsertNewPost(database, post);
      stored = postRecord;
      return [postRecord, ...objects];
    });
    return stored;
  },

  /** Keeps how far the sending is; once sent, the post takes over the server's copy. */
  updatePostStatus: ({
    post,
    status,
    data,
  }: {
    post: Posts;
    status: ResourceState;
    data?: PostObject;
  }): Promise<void> =>
    writeBatch(post.database, () => [prepareUpdate(post, data ? postValues(data) : {messageState: status})]),

  updatePostWithWrite: (post: ReceivedPost, incrementUnread = false, updateSortTime = true): Promise<void> =>
    updatePosts(post.boardId ?? '', [post], incrementUnread, updateSortTime),

  /** The task that stores posts of several boards and leaves the boards as they are. */
  upsertPosts:
    (posts: PostObject[], database: Database = databaseManager.active) =>
    (): Promise<void> =>
      writeBatch(database, async () => {
        const postsByBoard = byBoard(posts);
        return preparePosts(database, postsByBoard, await boardsOf(database, postsByBoard));
      }),

  /** Stores an edited post with the parts of its new copy in place of the old ones. Nobody waits for it. */
  async updatePostComponenets(post: ReceivedPost, incrementUnread = false): Promise<void> {
    const {boardId = ''} = post;
    inBackground(
      storePosts(new Map([[boardId, [post]]]), {incrementUnread}, database =>
        prepareDestroyParts(database, boardId, [post]),
      ),
    );
  },

  async deleteComponentsInPost(boardId: string, posts?: PostObject[] | null): Promise<void> {
    if (!posts?.length) return;
    const database = databaseManager.active;
    await writeBatch(database, () => prepareDestroyParts(database, boardId, posts));
  },

  updatePostReactions: (postId: string, reactions: ReactionRecord) =>
    change(postId, reactionValues(reactions)),
  updatePostReminder: (postId: string, reminder: ScheduledReminder) =>
    change(postId, reminderValues(reminder)),

  deletePost: (postId: string) => destroyWhere(Q.where('postId', postId)),
  deleteComment: (postId: string, commentId: string) =>
    destroyWhere(Q.where('parentId', postId), Q.where('postType', 'comment'), Q.where('postId', commentId)),
  deleteAllPostAndComment: (boardId: string) => destroyWhere(Q.where('boardId', boardId)),

  async getSinglePost(postId: string): Promise<Posts | null> {
    const {active} = databaseManager;
    const found = await fetchIn<Posts>(active, tableNames.Posts, 'postId', [postId]).catch(() => []);
    return found[0] ?? null;
  },

  getComments: (_request?: unknown) => new Promise<null>(resolve => setTimeout(() => resolve(null), 0)),

  /** The live list of the replies to a comment, newest first. */
  getReplies: (commentId: string): Observable<Posts[]> =>
    databaseManager.active
      .get<Posts>(tableNames.Posts)
      .query(Q.where('parentId', commentId), Q.where('postType', 'comment'), Q.sortBy('createdOn', Q.desc))
      .observeWithColumns(['updated_at']),
};
