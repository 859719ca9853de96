import type {Boards, Contacts} from '@/database';
import {getUserId} from '@/lib/currentUser';
import {personName} from '@/lib/names';

export type Person = Pick<Contacts, 'id' | 'fN' | 'lN' | 'emailId' | 'icon' | 'color'>;
type Titled = Pick<Boards, 'name' | 'type' | 'isMember' | 'membersCount'>;

/** The recent members that stand for a board; once the user has left it, without them. */
export const listedMembers = <T extends {id: string}>({isMember}: Titled, recentMembers: readonly T[]): T[] =>
  recentMembers.filter(({id}) => id && (isMember || id !== getUserId()));

/** A group's picture shows up to three people; of two recent members and more who aren't, one joins in. */
export function pictures<T extends {id: string}>(recent: readonly T[], members: readonly T[]): readonly T[] {
  if (recent.length !== 2 || members.length < 2) return recent;
  const third = members.find(({id}) => !recent.some(person => person.id === id));
  return third ? [...recent, third] : recent;
}

/** The person that a one-to-one chat is with. */
export function otherPerson({type}: Titled, members: readonly Person[]): Person | undefined {
  if (type !== 'directChat' || members.length > 2) return undefined;
  return members.find(({id}) => id !== getUserId()) ?? members[0];
}

/** For boards without a name. */
export function memberNames({type, membersCount}: Titled, members: readonly Person[]): string {
  const named = type === 'directChat' ? members.filter(({id}) => id !== getUserId()) : members;
  const names = named.map(person =>
    members.length === 1 ? personName(person) : (person.fN ?? person.lN ?? ''),
  );
  const others = membersCount - members.length;
  const text = names.filter(Boolean).join(', ');
  return text && membersCount > 3 && others > 0 ? `${text} and ${others} others` : text;
}

/** What a chat or room is called in lists. */
export function threadTitle(board: Titled, members: readonly Person[]): string {
  const other = otherPerson(board, members);
  if (other) return personName(other);
  return board.name?.trim() || memberNames(board, members);
}
