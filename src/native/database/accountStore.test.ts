import {accountStore, databaseManager} from '@/database';
test('smoke', async () => {
  const a = await accountStore.insertAuthorization({accountId: 'a', accessToken: 't', expiresDate: '2030-01-01T00:00:00Z', idp: 'x'});
  expect(a.idp).toBe('x');
  const {users} = databaseManager;
  expect((await users.get('Authorizations').query().fetch())[0]).toBe(a);
  databaseManager.setActiveDB('u1');
  expect(await databaseManager.active.get('Messages').query().fetchCount()).toBe(0);
  await accountStore.deleteAll();
  expect(await users.get('Authorizations').query().fetchCount()).toBe(0);
});
