import type {MaybePromise} from '@/platform/sqliteFile';

/** Goes on with a value: at once when it is there, later when it is a promise. */
export const andThen = <T, R>(
  value: MaybePromise<T>,
  next: (value: T) => MaybePromise<R>,
): MaybePromise<R> => (value instanceof Promise ? value.then(next) : next(value));

/** Goes another way when the first one fails, now or later. */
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
