import type {Model, Q} from '@nozbe/watermelondb';
import {AccountManager, databaseManager} from '@/database';

/** Call this between tests. It signs out all users and empties the users database and the active one. */
export async function emptyDatabases() {
  AccountManager.accounts = [];
  for (const database of [databaseManager.users, databaseManager.active]) {
    await database?.write(() => database.unsafeResetDatabase());
  }
}

/** Returns records of the current user's database. */
export const rows = <T extends Model>(table: string, ...conditions: Q.Clause[]) =>
  databaseManager.active
    .get<T>(table)
    .query(...conditions)
    .fetch();
