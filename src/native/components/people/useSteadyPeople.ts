import {useRef} from 'react';
import {inTheirPlaces} from '@/lib/lists';
import {personName} from '@/lib/names';
import {isFoundIn} from '@/lib/textSearch';
import {removeDuplicates, userIdOf, type Person} from './person';

/**
 * Keeps search results in their places while the user types, so that a tap doesn't hit another person. Until
 * the response arrives, the people who match the new text stay in the list. Then new people are added below
 * them.
 */
export function useSteadyPeople(found: readonly Person[], text: string) {
  const latest = useRef({found, text, people: found});
  const before = latest.current;
  if (text !== before.text) {
    const known = found === before.found ? before.people : found;
    const people = known.filter(person => isFoundIn(text, personName(person), person.emailId));
    latest.current = {found, text, people};
  } else if (found !== before.found) {
    latest.current = {found, text, people: inTheirPlaces(before.people, found, userIdOf)};
  }
  return latest.current.people;
}

/**
 * Returns the recent contacts to suggest. If `latest` changes, the people who are already shown keep their places,
 * and new ones are added below them.
 */
export function useSteadyRecent(latest: readonly Person[]) {
  const shown = useRef(latest);
  shown.current = removeDuplicates([...shown.current, ...latest]);
  return shown.current;
}
