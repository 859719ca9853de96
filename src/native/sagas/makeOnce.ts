import {call, select} from 'redux-saga/effects';
import {accountStore} from '@/database';
import {timeUuid} from '@/lib/ids';
import {CLOCKS_MS, sendOnce} from '@/outbox/sendOnce';
import {HttpMethod, invokeAPICall} from '@/store/api';
import type {RootState} from '@/store/rootReducer';
import type {Task} from './steps';

type Kind = Parameters<typeof sendOnce>[1]['list']['key'];

/** Posts what carries an id of ours. With the same id a further try finds what has arrived; the list shows the newest. */
export function postOnce(url: string, wish: {clientId?: string}, key: Kind, list = `${url}?`) {
  const clientId = wish.clientId ?? timeUuid();
  const data = {...wish, clientId};
  return call(sendOnce, invokeAPICall, {
    clientId,
    writtenAt: Date.now(),
    send: {url, method: HttpMethod.POST, data, isMaking: true},
    list: {url: list, key},
  });
}

interface Making {
  /** Tells it from others of its kind. */
  name: unknown;
  /** All that is sent. */
  wish: unknown;
  /** The request that makes it. */
  make: unknown;
  /** Looks for it on the server; gets what the app knew before the first try, and since when it can be there. */
  find: (before: RootState, since: number) => Task;
  /** Gives what was found the wishes that are new since. */
  change?: (found: any) => Task;
}

/** What was asked for and never answered, by its name: nobody knows whether it was made. */
const unanswered = new Map<string, {wished: string; before: RootState; since: number}>();

/** Makes something on the server that has no id of ours. After a try without an answer it is looked for first. */
export function* makeOnce({name, wish, make, find, change}: Making): Task {
  const key = JSON.stringify([accountStore.getUserId(), name]);
  const wished = JSON.stringify(wish);
  const tried = unanswered.get(key);
  let made = tried && (yield* find(tried.before, tried.since));
  if (made && change && tried?.wished !== wished) made = yield* change(made);
  if (!made) {
    const {before, since} = tried ?? {before: yield select(), since: Date.now() - CLOCKS_MS};
    unanswered.set(key, {wished, before, since});
    try {
      made = (yield make).data;
    } catch (failure: any) {
      if (failure?.status < 500) unanswered.delete(key);
      throw failure;
    }
  }
  unanswered.delete(key);
  return made;
}
