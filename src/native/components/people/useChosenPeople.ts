import {useState} from 'react';
import {emptyArray} from '@/lib/empty';
import {without, type Person} from './person';

/** Holds the people that the user has chosen on a screen. Each screen has a list of its own. */
export function useChosenPeople(atFirst: readonly Person[] = emptyArray) {
  const [chosen, choose] = useState(atFirst);
  return {
    chosen,
    choose,
    add: (person: Person) => choose(before => [...without(before, [person]), person]),
    remove: (person: Person) => choose(before => without(before, [person])),
  };
}

export type ChosenPeople = ReturnType<typeof useChosenPeople>;
