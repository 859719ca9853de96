import {Q, type Model} from '@nozbe/watermelondb';
import {setCurrentUserSource} from '@/lib/currentUser';
import {serverConfig} from '@/platform/serverConfig';
import {AccountManager, prepareForgetOthers} from './AccountManager';
import {databaseManager} from './databaseManager';
import {logFailure} from './logFailure';
import {tableNames} from './tableNames';
import type {Authorizations, Servers, Users} from './users';

type Time = Date | number | string;

/** The authorization of a sign-in answer. */
export type AuthorizationObject = {accountId: string} & {
  [key in (typeof AUTHORIZATION_KEYS)[number] | 'idp']?: key extends `${string}Date` ? Time : string;
};

/** The user info of a sign-in answer. */
export type UserInfoObject = {id: string} & {[key in (typeof USER_KEYS)[number]]?: Users[key]};

const AUTHORIZATION_KEYS = [
  'identity',
  'resourceOwnerID',
  'orgID',
  'clientID',
  'sesId',
  'accountId',
  'managedBy',
  'botOrgID',
  'showNotificationContent',
  'scope',
  'platDevType',
  'lastActivity',
  'tokenIP',
  'accessToken',
  'refreshToken',
  'token_type',
  'expiresDate',
  'refreshExpiresDate',
  'issuedDate',
] as const;

const USER_KEYS = [
  'enrollType',
  'makeConsentPolicyAccept',
  'makeBTConsentPolicyAccept',
  'sourceType',
  'isManage',
  'img',
  'orgID',
  'emailId',
  'profImage',
  'profColour',
  'fName',
  'lName',
  'isFirstTimeLogin',
  'roles',
  'pwdChangeRequire',
] as const;

const SERVER_KEYS = ['appServer', 'presenceServer', 'botServer'] as const;

const user = () => AccountManager.getCurrentAccount()?.getUser();
const authorization = () => AccountManager.getCurrentAccount()?.getAuthorization();

/** Who is signed in, and the users database that remembers it. */
export const accountStore = {
  getAccessToken: () => authorization()?.accessToken,
  getAccountId: () => authorization()?.accountId,
  getTokenType: () => authorization()?.token_type,
  getAuthIdp: () => authorization()?.idp,
  getAuthObject: authorization,
  getUserId: () => user()?.id,
  getEmailId: () => user()?.emailId,
  getProfileColor: () => user()?.profColour,
  getUserFullObject: user,
  getUserName: () => `${user()?.fName ?? ''} ${user()?.lName ?? ''}`,
  getUser: () => AccountManager.getCurrentAccount()?.getUserJson(),

  getUserInfo: () => firstRow<Users>(tableNames.Users).catch(() => undefined),
  getAuthorization: () => firstRow<Authorizations>(tableNames.Authorizations).catch(() => undefined),

  async getUserAndAuthInfo(): Promise<{user?: Users; authorization?: Authorizations}> {
    try {
      return {
        user: await firstRow<Users>(tableNames.Users),
        authorization: await firstRow<Authorizations>(tableNames.Authorizations),
      };
    } catch {
      return {};
    }
  },

  /** Given the user who has signed in, leaves only that user with this session: the next start takes what it finds. */
  async insertAuthorization(received: AuthorizationObject, signedIn?: Users): Promise<Authorizations> {
    const {accountId} = received;
    const record = await upsert<Authorizations>(
      tableNames.Authorizations,
      accountId,
      AUTHORIZATION_KEYS,
      received,
      () => (signedIn ? prepareForgetOthers(signedIn.id, accountId) : []),
    );
    record.idp = received.idp;
    return record;
  },

  insertUserInfo: (received: UserInfoObject) =>
    upsert<Users>(tableNames.Users, received.id, USER_KEYS, received),

  upsertServer: () => upsert<Servers>(tableNames.Servers, 'zolva', SERVER_KEYS, serverConfig),

  /** The server has ended the session. The user's own database waits for them, above all with what isn't sent yet. */
  async endSession(): Promise<void> {
    AccountManager.accounts = [];
    databaseManager.active?.leave();
    await removeSession();
  },

  /** Signs out: no account is current any more, the session is gone, and both databases are being emptied. */
  async deleteAll(): Promise<void> {
    AccountManager.accounts = [];
    const {users, active} = databaseManager;
    // The session goes first, so that no later failure can sign the user in again at the next start. All
    // writes are asked for now: what the next sign-in stores comes after them.
    const sessionRemoved = removeSession().catch(logFailure('removing the session'));
    users
      .write(async () => {
        await sessionRemoved;
        await users.unsafeResetDatabase();
      })
      .catch(logFailure('emptying a database'));
    active?.abandon(sessionRemoved).catch(logFailure('emptying a database'));
    await sessionRemoved;
  },
};

setCurrentUserSource(accountStore);

const removeSession = (): Promise<void> => {
  const {users} = databaseManager;
  return users.write(() => users.get(tableNames.Authorizations).query().destroyAllPermanently());
};

async function firstRow<T extends Model>(table: string): Promise<T | undefined> {
  const [first] = await databaseManager.users.get<T>(table).query().fetch();
  return first;
}

/** Stores every one of the keys, together with other changes; one that is missing empties its column. */
function upsert<T extends Model>(
  table: string,
  id: string,
  keys: readonly (keyof T & string)[],
  values: {[key in keyof T & string]?: unknown},
  prepareOthers: () => Promise<Model[]> | Model[] = () => [],
): Promise<T> {
  const {users} = databaseManager;
  const assign = (record: T) => {
    for (const key of keys) record[key] = values[key] as T[typeof key];
  };
  return users.write(async () => {
    const rows = users.get<T>(table);
    const others = await prepareOthers();
    const [stored] = await rows.query(Q.where('id', id)).fetch();
    const record = stored
      ? stored.prepareUpdate(assign)
      : rows.prepareCreate(created => {
          created._raw.id = id;
          assign(created);
        });
    await users.batch(record, ...others);
    return record;
  });
}
