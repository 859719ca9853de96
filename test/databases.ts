import type {Model, Q} from '@nozbe/watermelondb';
import {AccountManager, databaseManager} from '@/database';

/** Between tests: nobody is signed in, and the users database and the active one are empty. */
export async function emptyDatabases() {
  AccountManager.accounts = [];
  for (const database of [databaseManager.users, databaseManager.active]) {
    await database?.write(() => database.unsafeResetDatabase());
  }
}

/** What the current user's database holds in a table. */
export const rows = <T extends Model>(table: string, ...conditions: Q.Clause[]) =>
  databaseManager.active
    .get<T>(table)
    .query(...conditions)
    .fetch();
