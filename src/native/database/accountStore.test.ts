import {AccountManager, accountStore, databaseManager} from '@/database';
import {emptyDatabases} from '../../../test/databases';

const {users} = databaseManager;
const session = (accountId: string, more = {}) =>
  accountStore.insertAuthorization({accountId, accessToken: `token of ${accountId}`, ...more});
const count = (table: string) => users.get(table).query().fetchCount();

async function signIn(id: string) {
  const user = await accountStore.insertUserInfo({id, fName: id, emailId: `${id}@zolva.test`});
  AccountManager.prepareAccount(user, await session(`${id}'s account`, {orgID: 'org', idp: 'GOOGLE'}));
}

beforeEach(emptyDatabases);

test('the getters return the signed-in user, and empty values after a sign-out', async () => {
  await signIn('ann');
  expect(accountStore.getUser()).toEqual({
    emailId: 'ann@zolva.test',
    id: 'ann',
    fN: 'ann',
    lN: '',
    icon: '',
    orgId: 'org',
  });
  expect([accountStore.getAccessToken(), accountStore.getAuthIdp()]).toEqual([
    "token of ann's account",
    'GOOGLE',
  ]);
  expect(accountStore.getUserName()).toBe('ann ');
  expect(databaseManager.active.adapter.dbName).toBe('ann.db');

  await accountStore.deleteAll();
  const {getUserName, getUserId, getAccessToken, getAccountId, getUser} = accountStore;
  expect([getUserId(), getAccessToken(), getAccountId(), getUser()]).toEqual(Array(4).fill(undefined));
  expect(getUserName()).toBe(' ');
});

test('a sign-in response replaces the stored one, and a missing key empties its column', async () => {
  await session('a', {scope: 'all', expiresDate: '2030-01-01T00:00:00Z'});
  await session('a', {refreshToken: 'new'});
  const [row, ...others] = await users.get('Authorizations').query().unsafeFetchRaw();
  expect(row).toMatchObject({id: 'a', scope: '', expiresDate: 0, refreshToken: 'new'});
  expect(others).toEqual([]);
  await accountStore.upsertServer();
  await accountStore.upsertServer();
  expect(await count('Servers')).toBe(1);
});

test('the user of a cancelled sign-in is deleted at the next sign-in', async () => {
  await accountStore.insertUserInfo({id: 'gave up'});
  await signIn('bea');
  await users.write(async () => undefined);
  const {user, authorization} = await accountStore.getUserAndAuthInfo();
  expect([user?.id, authorization?.id]).toEqual(['bea', "bea's account"]);
  expect(await count('Users')).toBe(1);
});

test('storing a session deletes all other users and sessions', async () => {
  await accountStore.insertUserInfo({id: 'gave up'});
  await session('old');
  const user = await accountStore.insertUserInfo({id: 'bea'});
  await accountStore.insertAuthorization({accountId: 'new'}, user);
  expect([await count('Users'), await count('Authorizations')]).toEqual([1, 1]);
  expect(await accountStore.getUserAndAuthInfo()).toMatchObject({
    user: {id: 'bea'},
    authorization: {id: 'new'},
  });
});

test('signing in right after signing out keeps what the new session stores', async () => {
  await signIn('cas');
  AccountManager.prepareAccount(accountStore.getUserFullObject(), accountStore.getAuthObject());
  await databaseManager.active.write(() =>
    databaseManager.active.get('Items').create(record => void (record._raw.id = 'old')),
  );
  const signedOut = accountStore.deleteAll();
  expect(accountStore.getUserId()).toBeUndefined();
  await signIn('cas');
  const {active} = databaseManager;
  await active.write(() => active.get('Items').create(record => void (record._raw.id = 'new')));
  await signedOut;
  expect(await active.get('Items').query().fetchIds()).toEqual(['new']);
  expect((await accountStore.getUserAndAuthInfo()).user?.id).toBe('cas');
});

test.each([
  ['the same person keeps', 'eve', ['unsent']],
  ['another person deletes', 'fay', []],
])('after an expired session, a sign-in of %s the unsent records', async (_, next, left) => {
  await signIn('eve');
  const {active: before} = databaseManager;
  const store = (id: string) =>
    before.write(() => before.get('Items').create(record => void (record._raw.id = id)));
  await store('unsent');
  await accountStore.endSession();
  expect(await accountStore.getUserAndAuthInfo()).toMatchObject({
    user: {id: 'eve'},
    authorization: undefined,
  });
  await expect(store('late')).rejects.toThrow();
  await signIn(next);
  await before.write(async () => undefined);
  expect(await before.get('Items').query().fetchIds()).toEqual(left);
});

test('signing out removes the session even if the database cannot be emptied', async () => {
  await signIn('dan');
  jest.spyOn(console, 'warn').mockReturnValueOnce();
  jest.spyOn(users, 'unsafeResetDatabase').mockRejectedValueOnce(new Error('disk full'));
  await accountStore.deleteAll();
  expect(await accountStore.getAuthorization()).toBeUndefined();
});

test.each([
  [undefined, '.db'],
  ['https://id.zolva.test/u/7', 'id.zolva.test.u.7.db'],
  ['//a//b', 'a..b.db'],
])('the database of user %s is the file %s', (userId, file) => {
  databaseManager.setActiveDB(userId);
  expect(databaseManager.active.adapter.dbName).toBe(file);
});
