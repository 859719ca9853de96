import {databaseManager} from '../databaseManager';

const KEY = 'offlineQueue';

/** What the user did without a connection, kept with the copy that shows it. */
export const offlineQueue = {
  read: async <Entry>(): Promise<Entry[]> =>
    (await databaseManager.active.localStorage.get<Entry[]>(KEY)) ?? [],
  store: (entries: readonly unknown[]) => databaseManager.active.localStorage.set(KEY, entries),
};
