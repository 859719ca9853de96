import {getUserId} from './currentUser';
import {straight} from './fromOthers';

/** The fields of a person that make up a name; any may be missing. */
export interface NamedPerson {
  id?: string | null;
  fN?: string | null;
  lN?: string | null;
  emailId?: string | null;
}
export type MaybePerson = NamedPerson | null | undefined;

/** First and last name, as far as they are known. */
export const fullName = (person: MaybePerson) => straight([person?.fN, person?.lN].filter(Boolean).join(' '));

/** The same, or the address of someone who hasn't given a name yet. */
export const personName = (person: MaybePerson) => fullName(person) || person?.emailId || '';

/** By first name; the user once, and first. */
export function userFirst<T extends {id: string; fN?: string | null}>(people: readonly T[]): T[] {
  const sorted = [...people].sort((one, other) => (one.fN ?? '').localeCompare(other.fN ?? ''));
  const me = sorted.find(({id}) => id === getUserId());
  return me ? [me, ...sorted.filter(({id}) => id !== me.id)] : sorted;
}

/** A person's display name; "You" for the signed-in user unless `markSelf` is off. */
export function getNameFromUserObject(person: MaybePerson, markSelf = true): string | undefined {
  if (markSelf && person?.id && person.id === getUserId()) return 'You';
  if (!person?.fN && !person?.lN) return person?.emailId ?? undefined;
  return straight(`${person.fN ?? ''} ${person.lN ?? ''}`);
}

/** Up to three names, then how many others there are among all `membersCount`. */
export function memberListToText(
  members: readonly MaybePerson[] | null = [],
  membersCount = 0,
  translate: (key: string) => string = key => key,
): string {
  const names = (some: readonly MaybePerson[]) => some.map(one => getNameFromUserObject(one)).join(', ');
  const all = members ?? [];
  if (membersCount <= 3) return names(all);
  const others = membersCount - 3;
  return `${names(all.slice(0, 3))}, + ${others} ${translate(others === 1 ? 'Other' : 'Others')}`;
}

/** People are told apart by their address; of some only the id is known. */
export const personKey = ({emailId, id}: NamedPerson) => emailId || id;
