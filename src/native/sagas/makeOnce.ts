import {select} from 'redux-saga/effects';
import {accountStore} from '@/database';
import type {RootState} from '@/store/rootReducer';
import type {Task} from './steps';

interface Making {
  /** Tells it from others of its kind. */
  name: unknown;
  /** All that is sent. */
  wish: unknown;
  /** The request that makes it. */
  make: unknown;
  /** Looks for it on the server; gets what the app knew before the first try. */
  find: (before: RootState) => Task;
  /** Gives what was found the wishes that are new since. */
  change?: (found: any) => Task;
}

/** What was asked for and never answered, by its name: nobody knows whether it was made. */
const unanswered = new Map<string, {wished: string; before: RootState}>();

/** Makes something on the server that has no id of ours. After a try without an answer it is looked for first. */
export function* makeOnce({name, wish, make, find, change}: Making): Task {
  const key = JSON.stringify([accountStore.getUserId(), name]);
  const wished = JSON.stringify(wish);
  const tried = unanswered.get(key);
  let made = tried && (yield* find(tried.before));
  if (made && change && tried?.wished !== wished) made = yield* change(made);
  if (!made) {
    unanswered.set(key, {wished, before: tried?.before ?? (yield select())});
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
