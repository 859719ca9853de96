import {useState} from 'react';
import {emptyArray} from '@/lib/empty';
import {without, type Person} from './person';

/** The people chosen on a screen. It hands them to its picker: what is chosen elsewhere changes nothing here. */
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
