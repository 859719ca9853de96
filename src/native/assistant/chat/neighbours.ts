import {isSameDay as areOnSameDay} from 'date-fns/isSameDay';
import {fieldsOf, momentOf} from '@/lib/fromOthers';

const authorOf = (message: unknown) => fieldsOf(fieldsOf(message).user)._id;

/** Written by the same person; a message without an author stands alone. */
export const isSameUser = (one: unknown, other: unknown) =>
  !!authorOf(one) && authorOf(one) === authorOf(other);

/** Undefined when one of them doesn't tell its time. */
export function isSameDay(one: unknown, other: unknown): boolean | undefined {
  const [first, second] = [one, other].map(message => momentOf(fieldsOf(message).createdOn || undefined));
  return first === undefined || second === undefined ? undefined : areOnSameDay(first, second);
}
