import {Q, type Model} from '@nozbe/watermelondb';
import type {Observable} from 'rxjs';
import {databaseManager} from '../databaseManager';
import type {Messages, Posts, Profiles, QueryItems, Workspaces} from '../models';
import {tableNames} from '../tableNames';
import type {ProfileRecord} from '../types';

/**
 * Reads of the local database that no screen needs yet. Before you use one of them, move it to `operations/`.
 */

const firstOf = async <T extends Model>(table: string, ...conditions: Q.Clause[]): Promise<T | undefined> =>
  (
    await databaseManager.active
      .get<T>(table)
      .query(...conditions, Q.take(1))
      .fetch()
  )[0];

export const getSingleMessage = async (messageId: string) =>
  messageId ? firstOf<Messages>(tableNames.Messages, Q.where('messageId', messageId)) : undefined;

export const getEnterpriseWorkspace = () =>
  firstOf<Workspaces>(tableNames.Workspaces, Q.where('category', 'account'));

const FILTER_IDS: Record<string, string> = {all: 'everything', rooms: 'discussion', chat: 'chats'};

/** Returns the chat list's filter with this name, after all writes that were requested before. */
export function getQueryItem(filter: string): Promise<QueryItems> {
  const database = databaseManager.active;
  return database
    .write(() => database.get<QueryItems>(tableNames.QueryItems).find(FILTER_IDS[filter] ?? filter))
    .catch(() => {
      throw {message: 'error in find query item :'};
    });
}

/**
 * Returns the stored profile, after all writes that were requested before. If there is none, the promise
 * resolves with the error instead of rejecting.
 */
export function getProfile(id: string): Promise<ProfileRecord> {
  const database = databaseManager.active;
  return database
    .write(async () => (await database.get<Profiles>(tableNames.Profiles).find(id)).get())
    .catch(failure => failure);
}

/** Observes the replies to a comment, newest first. */
export const getReplies = (commentId: string): Observable<Posts[]> =>
  databaseManager.active
    .get<Posts>(tableNames.Posts)
    .query(Q.where('parentId', commentId), Q.where('postType', 'comment'), Q.sortBy('createdOn', Q.desc))
    .observeWithColumns(['updated_at']);
