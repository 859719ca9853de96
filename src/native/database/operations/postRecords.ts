import type {Database, Model} from '@nozbe/watermelondb';
import type {Posts} from '../models';
import {postsTable} from '../models/Posts';
import {ResourceState, tableNames} from '../tableNames';
import type {PostObject} from '../types';
import {preparePostComponents} from './componentRecords';
import {columnValues, isGiven, omitColumns, type Copies, type Values} from './columns';
import {matchStored} from './find';
import {postRecordId, uniqueFromEnd} from './identity';
import {collect, isBeingDeleted, prepareRow, prepareLink, prepareReceived} from './prepare';
import {hasUnsentEdit} from './sendingState';
import {PARTS, isGone, isNewer, noteChange, noteReceived} from './freshness';
import {prepareRecentCommentMembers} from './memberRecords';

// Columns that the object lacks are cleared.
export const postValues = (post: PostObject, copies?: Copies): Values => ({
  ...columnValues(postsTable.fields, post, copies),
  commentorCount: post.commentorCount || 0,
  messageState: post.messageState || ResourceState.SENT,
  moreAvailable: false,
});

export const findUniquePosts = ({posts}: {posts: PostObject[]}) => uniqueFromEnd(posts, postRecordId);

export interface PostsOfBoard {
  /** The board's record id. */
  boardId: string;
  posts?: PostObject[] | null;
  /** When the response with these posts was requested. By default, `ageOf` finds this out for each post. */
  askedAt?: number;
}

/**
 * The columns that an edit by the author changes, in addition to the post's parts. Only the server changes
 * the others.
 */
export const POST_TEXT = ['linkPreviews', 'mentions', 'everyoneMentioned', 'isEdited', 'messageState'];

/** Returns the values of a post from a response or event, without those that would undo an unsent edit. */
const receivedValues = (record: Posts, post: PostObject): Values =>
  hasUnsentEdit(record) ? omitColumns(postValues(post), POST_TEXT) : postValues(post);

/**
 * Prepares the changes that store posts and comments of any number of boards, with their authors and their
 * parts (texts and files).
 */
export const prepareUpsertPosts = (database: Database, boards: PostsOfBoard[]): Promise<Model[]> =>
  collect(async add => {
    const matched = await matchStored<Posts, PostObject>(
      database,
      tableNames.Posts,
      boards.map(({boardId, posts, askedAt}) => ({boardId, items: posts, askedAt})),
      postRecordId,
    );
    const entries = matched.filter(({item, askedAt}) => !isGone(database, item.postId, askedAt));
    const fresh = entries.filter(({record}) => !record);
    const known = entries.filter(({record}) => record);
    const settled = known.filter(({record}) => !isBeingDeleted(record!));
    const withParts = settled.filter(
      ({record, askedAt}) => !hasUnsentEdit(record!) && !isNewer(record!, PARTS, askedAt),
    );

    const parts = [...fresh, ...withParts].map(({id, item}) => ({postId: id, components: item.components}));
    add(await preparePostComponents(database, parts));
    for (const {record, askedAt} of withParts) noteChange(record!, [PARTS], askedAt);
    const commenters = [...fresh, ...settled].map(({id, item}) => ({postId: id, rcm: item.rcm}));
    add(await prepareRecentCommentMembers(database, commenters));

    const collection = database.get(tableNames.Posts);
    for (const {id, boardId, item, record, askedAt} of known) {
      const values = {...receivedValues(record!, item), board_id: boardId};
      add(prepareReceived(record!, values, askedAt));
      noteReceived(collection, id, askedAt);
    }
    for (const {id, boardId, item: post, askedAt} of fresh) {
      noteReceived(collection, id, askedAt);
      const from = prepareLink(database, tableNames.Members, post.from, 'from_post_id', id);
      const author = prepareLink(database, tableNames.Members, post.author, 'author_post_id', id);
      add(from);
      add(author);
      const links = {id, clientId: id, board_id: boardId, from_id: from?.id, author_id: author?.id};
      add(prepareRow(database, tableNames.Posts, {...postValues(post, isGiven), ...links}));
    }
  });
