import {straight} from '../fromOthers';
import {fullName, type MaybePerson} from '../names';

/** Returns the title of a chat: the other person's full name, or the first names of several people. */
export function getThreadContact(
  members: readonly MaybePerson[] | null | undefined,
  contact: MaybePerson,
  userId: string | undefined,
): string {
  const others = [...(members ?? []), contact].filter(person => person && person.id !== userId);
  return others.length === 1
    ? fullName(others[0])
    : straight(others.map(person => person?.fN ?? '').join(', '));
}
