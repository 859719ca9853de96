import {AccountManager, accountStore} from '@/database';

/** Makes a person the current user, the way a sign-in does, with a database of their own. */
export async function signIn(id: string, accessToken = `token of ${id}`, accountId = 'acme') {
  const user = await accountStore.insertUserInfo({
    id,
    fName: 'Ada',
    lName: 'Byron',
    emailId: `${id}@acme.test`,
  });
  const authorization = await accountStore.insertAuthorization({
    accountId,
    accessToken,
    token_type: 'bearer',
  });
  AccountManager.prepareAccount(user, authorization);
}
