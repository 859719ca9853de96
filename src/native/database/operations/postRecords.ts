import type {Database, Model} from '@nozbe/watermelondb';
import type {Posts} from '../models';
import {ResourceState, tableNames} from '../tableNames';
import type {PostObject} from '../types';
import {preparePostComponents} from './componentRecords';
import {
  assign,
  collect,
  columnValues,
  isGiven,
  isPending,
  postIdentity,
  matchStored,
  prepareRow,
  prepareLink,
  prepareUpdate,
  uniqueFromEnd,
  type Copies,
  type Values,
} from './writing';
import {prepareRecentCommentMembers} from './memberRecords';
import {REACTION_FIELDS} from './reactions';

const FIELDS = {
  plain: [
    'postId',
    'postType',
    'boardId',
    'parentId',
    'namespaceId',
    'wsId',
    'orgId',
    'retentionState',
    'classification',
    'commentCount',
    'metaType',
    'actionCount',
    'postNumber',
    'readCount',
    'isPostedAsTeam',
    'isEdited',
    'encrypted',
    'hasHistory',
    'disabledLike',
    'disabledComment',
    'disabledOptions',
    'isFollowing',
    'everyoneMentioned',
    ...REACTION_FIELDS.plain,
  ],
  json: [...REACTION_FIELDS.json, 'linkPreviews', 'policy', 'location', 'remind', 'mentions'],
  times: ['lastModified', 'createdOn', 'sortTime', 'deliveredOn'],
};

// What the object lacks is cleared.
export const postValues = (post: PostObject, copies?: Copies): Values => ({
  ...columnValues(FIELDS, post, copies),
  clientId: postIdentity(post),
  commentorCount: post.commentorCount || 0,
  messageState: post.messageState || ResourceState.SENT,
  moreAvailable: false,
});

export const preparePost = (record: Posts, post: PostObject) => assign(record, postValues(post));

export const findUniquePosts = ({posts}: {posts: PostObject[]}) => uniqueFromEnd(posts, postIdentity);

export interface PostsOfBoard {
  /** The board's record id. */
  boardId: string;
  posts?: PostObject[] | null;
}

/** Stores posts and comments of any number of boards with their people and parts. */
export const prepareUpsertPosts = (database: Database, boards: PostsOfBoard[]): Promise<Model[]> =>
  collect(async add => {
    const entries = await matchStored<Posts, PostObject>(
      database,
      tableNames.Posts,
      boards.map(({boardId, posts}) => ({boardId, items: posts})),
      postIdentity,
    );
    if (!entries.length) return;
    const withoutPending = entries.filter(({record}) => !record?._preparedState);

    const parts = withoutPending.map(({id, item}) => ({postId: id, components: item.components}));
    add(await preparePostComponents(database, parts));
    const commenters = withoutPending.map(({id, item}) => ({postId: id, rcm: item.rcm}));
    add(await prepareRecentCommentMembers(database, commenters));

    for (const {id, boardId, item: post, record} of entries) {
      const values = {...postValues(post, record ? undefined : isGiven), board_id: boardId};
      if (record) {
        add(isPending(record) ? record : prepareUpdate(record, values));
        continue;
      }
      const from = prepareLink(database, tableNames.Members, post.from, 'from_post_id', id);
      const author = prepareLink(database, tableNames.Members, post.author, 'author_post_id', id);
      add(from);
      add(author);
      add(prepareRow(database, tableNames.Posts, {...values, id, from_id: from?.id, author_id: author?.id}));
    }
  });
