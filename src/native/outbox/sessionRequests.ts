import {AccountManager, accountStore} from '@/database';
import {invokeAPICall, type ApiCall} from '@/store/api';

export type Request = (call: ApiCall) => Promise<{status?: number; data?: any} | undefined>;

/** A server that stays silent must not keep an item "sending", nor the ones that wait for it. */
export const patience = {ms: 60_000};

/** How a request fails that the server took and never answered; with no connection it fails with nothing. */
export const SILENCE = {status: undefined};

/**
 * Requests in the name of whoever is signed in now. Work that takes many of them can outlive the session:
 * then they fail instead of going out in the name of the next user.
 */
export function sessionRequests(): Request {
  const account = AccountManager.getCurrentAccount();
  const token = accountStore.getAccessToken();
  return async call => {
    // A new sign-in writes its token into the stored session before its account becomes the current one.
    const isSame = AccountManager.getCurrentAccount() === account && accountStore.getAccessToken() === token;
    if (!isSame) throw undefined;
    const timeoutMs = call.timeoutMs ?? patience.ms;
    const sentAt = Date.now();
    try {
      // Each item tells where it stands what became of it; without an answer it may have arrived all the same.
      return await invokeAPICall({...call, timeoutMs, isQuiet: true});
    } catch (failure) {
      throw !failure && Date.now() - sentAt >= timeoutMs ? SILENCE : failure;
    }
  };
}
