import {AccountManager, accountStore} from '@/database';

/** Makes this person the current user with their own database, as a sign-in does. */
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
