import {useState} from 'react';
import {personKey as keyOf, type NamedPerson} from '@/lib/names';

/** The people ticked in a list, in the order in which they were. */
export function useTicked<T extends NamedPerson>() {
  const [ticked, setTicked] = useState<readonly T[]>([]);
  const isTicked = (person: NamedPerson) => ticked.some(other => keyOf(other) === keyOf(person));
  const toggle = (person: T) =>
    setTicked(
      isTicked(person) ? ticked.filter(other => keyOf(other) !== keyOf(person)) : [...ticked, person],
    );
  return {ticked, setTicked, isTicked, toggle};
}

/** The people now chosen: who was before stays as and where he is, the others follow. */
export function keepPlaces<T extends NamedPerson>(before: readonly T[], chosen: readonly T[]): T[] {
  const wanted = new Map(chosen.map(person => [keyOf(person), person]));
  const kept = before.filter(person => wanted.delete(keyOf(person)));
  return [...kept, ...wanted.values()];
}
