import {boardActivity} from './boardActivity';
import {boardLookup} from './boardLookup';
import {boardState} from './boardState';
import {newChats} from './newChats';

export {prepareUpsertBadges, upsertBadges} from './badges';
export {ContactsDao} from './contacts';
export {hold, isMarkedUnread, missedAt, release} from './freshness';
export type {PagePlace} from './history';
export {MessagesDao} from './messages';
export {offlineQueue} from './offlineQueue';
export * from './payloads';
export {PostsDao} from './posts';
export {profileOps} from './profile';
export {SyncDao, type SyncResponses} from './sync';
export {countUnsent, forgetEmptied, isDeleted, isDeletedPost, isDraft} from './unsent';
export {workspaceOps} from './workspaces';
export {isOwn} from './identity';

export const BoardsDao = {...boardLookup, ...boardState, ...boardActivity, ...newChats};
