import type {MaybePromise} from '@/platform/sqliteFile';

/** Like `then`, but calls `next` synchronously if the value isn't a promise. */
export const andThen = <T, R>(
  value: MaybePromise<T>,
  next: (value: T) => MaybePromise<R>,
): MaybePromise<R> => (value instanceof Promise ? value.then(next) : next(value));

/** Calls `instead` if `work` throws an error or returns a promise that rejects. */
export function orElse<T>(
  work: () => MaybePromise<T>,
  instead: (failure: unknown) => MaybePromise<T>,
): MaybePromise<T> {
  try {
    const result = work();
    return result instanceof Promise ? result.catch(instead) : result;
  } catch (failure) {
    return instead(failure);
  }
}
