import {useRef} from 'react';
import {inTheirPlaces} from '@/lib/lists';
import {personName} from '@/lib/names';
import {isFoundIn} from '@/lib/search';
import {userIdOf, type Person} from './person';

/**
 * The people that a search finds while its text is typed. Until the answer is there, those remain who still fit; then
 * they keep their places, and who is new stands below them: nobody else slides under a finger.
 */
export function useSteadyPeople(found: readonly Person[], text: string) {
  const latest = useRef({found, text, people: found, isAnswered: false});
  const before = latest.current;
  if (text !== before.text) {
    const known = found === before.found ? before.people : found;
    const people = known.filter(person => isFoundIn(text, personName(person), person.emailId));
    latest.current = {found, text, people, isAnswered: false};
  } else if (found !== before.found) {
    latest.current = {found, text, people: inTheirPlaces(before.people, found, userIdOf), isAnswered: true};
  }
  return latest.current;
}
