import type {Task} from 'redux-saga';
import {
  call,
  cancel,
  delay,
  fork,
  put as dispatched, // eslint-disable-line no-restricted-imports
  race,
  take,
  takeEvery as every,
  takeLatest as latest,
  type PutEffect,
} from 'redux-saga/effects';
import {STORE_RESET, type AppAction} from './reducer';
import type {Told} from './rootReducer';

type FieldsOf<Type> = Type extends keyof Told ? Told[Type] : AppAction;
/** Dispatches an action; what a slice reads of it has to be there, and right. */
export const put = <Type extends string>(action: {type: Type} & FieldsOf<Type>): PutEffect =>
  dispatched(action);

type Handler<A> = (action: A) => Generator<any, any, any> | Promise<unknown> | void;

/** An error that got past a handler: a fault of ours, so it is told to the developer and to nobody else. */
export function reportFault(error: unknown) {
  if (__DEV__) console.error(error); // eslint-disable-line no-console
}

/** Lets an escaped error end its own handler only; the library would end every watcher of the app. */
const guarded = <A>(handler: Handler<A>) =>
  function* (action: A): Generator<any, void, any> {
    try {
      yield call(handler, action);
    } catch (error) {
      reportFault(error);
    }
  };

/** Ends the handling with the session: what is still to come of it belongs to the user who left. Tells whether it did. */
export const whileSignedIn = <A>(handler: (action: A) => Generator<any, any, any>) =>
  function* (action: A): Generator<any, boolean, any> {
    const [, hasLeft] = yield race([call(handler, action), take(STORE_RESET)]);
    return !!hasLeft;
  };

/** How long a task waits before it tries again by itself; after each further try, twice as long. */
export const retryPause = {ms: 30_000};
/** The waits between tries, each to be yielded before the next. */
export function* pauses(firstMs = retryPause.ms) {
  for (let ms = firstMs; ; ms *= 2) yield delay(ms);
}

/** Handles the newest action of a type; an older one still under way is cancelled without a word. */
export const takeLatest = <A extends AppAction>(type: NoInfer<A>['type'], handler: Handler<A>) =>
  latest(type, guarded(handler));
/** Handles every action of a type, side by side. */
export const takeEvery = <A extends AppAction>(type: NoInfer<A>['type'], handler: Handler<A>) =>
  every(type, guarded(handler));
/** As `takeLatest`, but a newer action ends only the older one for the same subject: each board gets its answer. */
export const takeLatestOfEach = <H extends Handler<any>>(
  type: Parameters<H>[0]['type'] | Parameters<H>[0]['type'][],
  subject: (action: Parameters<H>[0]) => unknown,
  handler: H,
) =>
  fork(function* (): Generator<any, void, any> {
    const running = new Map<unknown, Task>();
    while (true) {
      const action = yield take(type);
      const key = subject(action);
      for (const [ended, task] of running) if (!task.isRunning()) running.delete(ended);
      const older = running.get(key);
      if (older) yield cancel(older);
      running.set(key, yield fork(guarded(handler), action));
    }
  });
