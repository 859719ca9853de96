import {useState} from 'react';
import {personKey as keyOf, type NamedPerson} from '@/lib/names';

/** Holds the people that the user has ticked in a list, in the order of the taps. */
export function useTicked<T extends NamedPerson>() {
  const [ticked, setTicked] = useState<readonly T[]>([]);
  const isTicked = (person: NamedPerson) => ticked.some(other => keyOf(other) === keyOf(person));
  const toggle = (person: T) =>
    setTicked(before => {
      const others = before.filter(other => keyOf(other) !== keyOf(person));
      return others.length < before.length ? others : [...before, person];
    });
  return {ticked, setTicked, isTicked, toggle};
}

/** Returns the chosen people. Those who were in the list before keep their places and values. */
export function keepPlaces<T extends NamedPerson>(before: readonly T[], chosen: readonly T[]): T[] {
  const wanted = new Map(chosen.map(person => [keyOf(person), person]));
  const kept = before.filter(person => wanted.delete(keyOf(person)));
  return [...kept, ...wanted.values()];
}
