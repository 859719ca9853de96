import {Q, type Model} from '@nozbe/watermelondb';
import {Account} from './Account';
import {databaseManager} from './databaseManager';
import {logFailure} from './logFailure';
import {tableNames} from './tableNames';
import type {Authorizations, Users} from './users';

/** Keeps the accounts that are ready for use; the first one is current. */
class Manager {
  accounts: Account[] = [];

  /** Makes an account current, in place of any other, and opens its user's database. */
  prepareAccount(user?: Users, authorization?: Authorizations) {
    const account = new Account(user, authorization);
    databaseManager.setActiveDB(user?.id);
    this.accounts = [account];
    if (user && authorization) forgetOthers(user, authorization).catch(logFailure('tidying up accounts'));
  }

  getCurrentAccount = (): Account | undefined => this.accounts[0];

  removeAccount(account?: Account) {
    this.accounts = this.accounts.filter(other => other !== account);
  }
}

export const AccountManager = new Manager();

const forgetOthers = (user: Users, authorization: Authorizations) =>
  databaseManager.users.write(async () =>
    databaseManager.users.batch(await prepareForgetOthers(user.id, authorization.id)),
  );

/**
 * Removes all rows but those of one account: a sign-in that was given up may have left a user without a
 * session, and the next start would pair that user with this session.
 */
export async function prepareForgetOthers(userId: string, accountId: string): Promise<Model[]> {
  const {users} = databaseManager;
  const others = await Promise.all([
    users.get(tableNames.Users).query(Q.where('id', Q.notEq(userId))),
    users.get(tableNames.Authorizations).query(Q.where('id', Q.notEq(accountId))),
  ]);
  return others.flat().map(record => record.prepareDestroyPermanently());
}
