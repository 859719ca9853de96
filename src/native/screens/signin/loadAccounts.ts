import {getUserId} from '@/lib/currentUser';
import type {Answer} from '@/store/actions/signin';
import {HttpMethod, invokeAPICall} from '@/store/api';

const TIMEOUT_MS = 20_000;

/**
 * Loads the user's teams. Use this function instead of the action `browseAccount` where something waits for the
 * response. If a screen dispatches this action, an earlier one is cancelled, and its callback is never called.
 */
export async function loadAccounts(session: string, {isQuiet = false} = {}): Promise<Answer> {
  const url = '/api/zv/users/:userId/browseaccount';
  const request = {url, method: HttpMethod.GET, isQuiet, timeoutMs: TIMEOUT_MS};
  try {
    // A signed-in user is identified by their access token instead.
    const {data} = await invokeAPICall({...request, session: getUserId() ? undefined : session});
    return {status: true, data};
  } catch (refusal: any) {
    return {status: false, data: refusal?.data};
  }
}
