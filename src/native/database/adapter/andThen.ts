import type {MaybePromise} from '@/platform/sqliteFile';

/** Goes on with a value: at once when it is there, later when it is a promise. */
export const andThen = <T, R>(
  value: MaybePromise<T>,
  next: (value: T) => MaybePromise<R>,
): MaybePromise<R> => (value instanceof Promise ? value.then(next) : next(value));
