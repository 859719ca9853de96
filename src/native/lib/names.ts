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

// Many people have only one name, and some have given none: nobody is left out for that, or shown without any.

/**
 * First and last name, as far as there are any, without the blanks that phone keyboards leave behind them. Only for places
 * where the address can't stand in.
 */
export const fullName = (person: MaybePerson) =>
  straight(`${person?.fN ?? ''} ${person?.lN ?? ''}`)
    .replace(/\s{2,}/g, ' ')
    .trim();

/** What a person is called wherever one is shown or looked for: the full name, else the address. */
export const personName = (person: MaybePerson) => fullName(person) || person?.emailId || '';

/** The first name, else what there is: where several people stand in a line, and for the letter in a picture. */
export const shortName = (person: MaybePerson) => fullName({fN: person?.fN}) || personName(person);

/** As `personName`, but "You" for the signed-in user, unless `markSelf` is off; nothing for somebody unknown. */
export const getNameFromUserObject = (person: MaybePerson, markSelf = true): string | undefined =>
  markSelf && person?.id && person.id === getUserId() ? 'You' : personName(person) || undefined;

export const byName = (one: MaybePerson, other: MaybePerson) =>
  shortName(one).localeCompare(shortName(other));

/** In the order of their names; the user once, and first. */
export function userFirst<T extends NamedPerson>(people: readonly T[]): T[] {
  const sorted = [...people].sort(byName);
  const me = sorted.find(({id}) => id === getUserId());
  return me ? [me, ...sorted.filter(({id}) => id !== me.id)] : sorted;
}

/** Up to three names, then how many others there are among all `membersCount`. */
export function memberListToText(
  members: readonly MaybePerson[] | null = [],
  membersCount = 0,
  translate: (key: string) => string = key => key,
): string {
  const names = (some: readonly MaybePerson[]) =>
    some.flatMap(one => getNameFromUserObject(one) ?? []).join(', ');
  const all = members ?? [];
  if (membersCount <= 3) return names(all);
  const others = membersCount - 3;
  return `${names(all.slice(0, 3))}, + ${others} ${translate(others === 1 ? 'Other' : 'Others')}`;
}

/** People are told apart by their address; of some only the id is known. */
export const personKey = ({emailId, id}: NamedPerson) => emailId || id;
