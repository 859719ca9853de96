import {isSameDay as areOnSameDay} from 'date-fns/isSameDay';
import {fieldsOf, momentOf} from '@/lib/fromOthers';

const authorOf = (message: unknown) => fieldsOf(fieldsOf(message).user)._id;

/** Whether two messages have the same author. False if the first one has no author. */
export const isSameUser = (one: unknown, other: unknown) =>
  !!authorOf(one) && authorOf(one) === authorOf(other);

/** Whether two messages are from the same day. Undefined if one of them has no valid timestamp. */
export function isSameDay(one: unknown, other: unknown): boolean | undefined {
  const [first, second] = [one, other].map(message => momentOf(fieldsOf(message).createdOn || undefined));
  return first === undefined || second === undefined ? undefined : areOnSameDay(first, second);
}
