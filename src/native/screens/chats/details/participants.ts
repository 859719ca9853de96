import type {Contacts} from '@/database';
import {getUserId} from '@/lib/currentUser';

const byFirstName = (one: Contacts, other: Contacts) => (one.fN < other.fN ? -1 : one.fN > other.fN ? 1 : 0);

/** The members that a group shows: those with a whole name and an address, the user first. */
export function sortBoardsMembers(members: readonly Contacts[]): Contacts[] {
  const sorted = members.filter(person => person?.emailId && person.fN && person.lN).sort(byFirstName);
  const isMe = ({id}: Contacts) => id === getUserId();
  return [...sorted.filter(isMe), ...sorted.filter(person => !isMe(person))];
}
