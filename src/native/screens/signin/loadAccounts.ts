import {getUserId} from '@/lib/currentUser';
import type {Answer} from '@/store/actions/signin';
import {HttpMethod, invokeAPICall} from '@/store/api';

const PATIENCE_MS = 20_000;

/**
 * Loads the user's teams. If a screen loads its list at the same time, it cancels a running action
 * `browseAccount`, whose callback is never called then. So use this function where something waits for the list.
 */
export async function loadAccounts(session: string, {isQuiet = false} = {}): Promise<Answer> {
  const url = '/api/zv/users/:userId/browseaccount';
  const request = {url, method: HttpMethod.GET, isQuiet, timeoutMs: PATIENCE_MS};
  try {
    // A signed-in user is identified by their access token instead.
    const {data} = await invokeAPICall({...request, session: getUserId() ? undefined : session});
    return {status: true, data};
  } catch (refusal: any) {
    return {status: false, data: refusal?.data};
  }
}
