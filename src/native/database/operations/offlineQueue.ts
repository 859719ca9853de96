import {databaseManager} from '../databaseManager';

const KEY = 'offlineQueue';

/**
 * The user's changes that wait for a connection. They are stored in the same database as the data that they
 * change.
 */
export const offlineQueue = {
  read: async <Entry>(): Promise<Entry[]> =>
    (await databaseManager.active.localStorage.get<Entry[]>(KEY)) ?? [],
  store: (entries: readonly unknown[]) => databaseManager.active.localStorage.set(KEY, entries),
};
