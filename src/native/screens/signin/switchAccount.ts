import {accountStore} from '@/database';
import {t} from '@/i18n';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showToast} from '@/lib/toast';
import {mayLoseUnsent} from '@/outbox/unsentLoss';
import {accountActions} from '@/store/actions/signin';
import {endSession} from '@/store/session';
import {dispatch, getState} from '@/store/storeRef';
import type {TeamAccount} from './AccountPickerList';
import {leaveAccount} from './leaveAccount';
import {openSignIn} from './openSignIn';
import {tellFailure} from './useRequest';
import {ssoLoginUrl} from './useProviderSignIn';

const UNSUBSCRIBE_MS = 2000;
const WIPE_MS = 500;

const wait = (delayMs: number) => new Promise(resolve => setTimeout(resolve, delayMs));
const plain = (text?: string) => text?.trim().toLowerCase() ?? '';

/** Signs the user out of this team and into another one. */
export async function switchAccount(account: TeamAccount, session: string): Promise<void> {
  if (isSwitching) return; // ignores a second tap while the screen is closing
  if (getState().offline.isOffline) {
    // Otherwise the user would lose the stored chats, and couldn't sign in to any account.
    showToast(t('ERRORS.OFFLINE'));
    return;
  }
  isSwitching = true;
  try {
    if (await mayLoseUnsent()) await leaveFor(account, session);
  } finally {
    isSwitching = false;
  }
}
let isSwitching = false;

async function leaveFor(account: TeamAccount, session: string) {
  const provider = plain(account.idp);
  const emailId = plain(account.accountName);
  const accountId = account.accountId.trim();
  const needsNoSignIn =
    accountId === accountStore.getAccountId()?.trim() || provider === plain(accountStore.getAuthIdp());

  leaveAccount();
  await wait(UNSUBSCRIBE_MS);
  endSession();
  await accountStore.deleteAll();
  await wait(WIPE_MS);

  if (needsNoSignIn) {
    dispatch(
      accountActions.createTokenForAccount({accountId, session}, answer => {
        if (answer.status) return;
        openSignIn(ROUTE_NAMES.LOGIN_HOME);
        tellFailure(answer);
      }),
    );
  } else if (provider.includes('azuread')) {
    openSignIn(ROUTE_NAMES.PlenvoSSOLogin, {loadUrl: ssoLoginUrl(emailId)});
  } else if (provider.includes('google')) {
    openSignIn(ROUTE_NAMES.LOGIN_HOME, {emailId});
  } else {
    openSignIn(ROUTE_NAMES.LOGIN_WITH_EMAIL, {emailId});
  }
}
