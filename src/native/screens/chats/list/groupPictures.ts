import type {Boards, Contacts} from '@/database';
import {getUserId} from '@/lib/currentUser';

export type GroupMember = Pick<Contacts, 'id' | 'fN' | 'lN' | 'emailId' | 'icon' | 'color'>;

/** The recent members whose pictures stand for a board; once the user has left it, without them. */
export const listedMembers = <T extends {id: string}>(
  {isMember}: Pick<Boards, 'isMember'>,
  recentMembers: readonly T[],
): T[] => recentMembers.filter(({id}) => id && (isMember || id !== getUserId()));

/** A group's picture shows up to three people; of two recent members and more who aren't, one joins in. */
export function pictures<T extends {id: string}>(recent: readonly T[], members: readonly T[]): readonly T[] {
  if (recent.length !== 2 || members.length < 2) return recent;
  const third = members.find(({id}) => !recent.some(person => person.id === id));
  return third ? [...recent, third] : recent;
}
