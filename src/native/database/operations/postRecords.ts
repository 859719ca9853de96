import type {Database, Model} from '@nozbe/watermelondb';
import type {Posts} from '../models';
import {ResourceState, tableNames} from '../tableNames';
import type {PostObject} from '../types';
import {preparePostComponents} from './componentRecords';
import {
  assign,
  collect,
  columnValues,
  fetchIn,
  isGiven,
  isPending,
  postIdentity,
  prepareRow,
  present,
  prepareLink,
  prepareUpdate,
  uniqueFromEnd,
  type Copies,
  type Values,
} from './conventions';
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
    const given = boards.flatMap(({boardId, posts}) =>
      present(posts)
        .filter(postIdentity)
        .map(post => ({id: postIdentity(post), boardId, post})),
    );
    const unique = uniqueFromEnd(given, ({id}) => id);
    if (!unique.length) return;
    const ids = unique.map(({id}) => id);
    const stored = new Map(
      (await fetchIn<Posts>(database, tableNames.Posts, 'id', ids)).map(record => [record.id, record]),
    );
    const withoutPending = unique.filter(({id}) => !stored.get(id)?._preparedState);

    const parts = withoutPending.map(({id, post}) => ({postId: id, components: post.components}));
    add(await preparePostComponents(database, parts));
    const commenters = withoutPending.map(({id, post}) => ({postId: id, rcm: post.rcm}));
    add(await prepareRecentCommentMembers(database, commenters));

    for (const {id, boardId, post} of unique) {
      const record = stored.get(id);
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
