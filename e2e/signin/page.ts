// The app itself, with a way in for what no screen leads to yet.
import '../../index';
import {AccountManager, databaseManager, getDatabase, tableNames} from '../../src/native/database';
import {navigate, navigationRef} from '../../src/native/lib/navigationService';

/** How many rows of a user's own data are kept on this phone. */
async function countStored(userId: string): Promise<number> {
  const database = getDatabase(userId);
  const tables = [tableNames.Boards, tableNames.Messages, tableNames.Contacts, tableNames.Workspaces];
  const counts = await Promise.all(tables.map(table => database.get(table).query().fetchCount()));
  return counts.reduce((sum, count) => sum + count);
}

const phone = {
  navigate,
  countStored,
  countSessions: () => databaseManager.users.get(tableNames.Authorizations).query().fetchCount(),
  userId: () => AccountManager.getCurrentAccount()?.getUser()?.id,
  /** The outermost screens that are open, and those of the sign-in. */
  routes: () =>
    navigationRef.current
      ?.getRootState()
      ?.routes[0].state?.routes.flatMap(({name, state}) => [
        name,
        ...(name === 'Login' ? (state?.routes.map(route => route.name) ?? []) : []),
      ]),
};
export type SignInPhone = typeof phone;
Object.assign(globalThis, {phone});
