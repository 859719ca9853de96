import {AccountManager, databaseManager} from '@/database';

/** Between tests: nobody is signed in, and the users database and the active one are empty. */
export async function emptyDatabases() {
  AccountManager.accounts = [];
  for (const database of [databaseManager.users, databaseManager.active]) {
    await database?.write(() => database.unsafeResetDatabase());
  }
}
