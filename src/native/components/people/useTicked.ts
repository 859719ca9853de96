import {useState} from 'react';

interface Identified {
  emailId?: string;
  id?: string;
}

/** People are told apart by their address; of some only the id is known. */
const keyOf = ({emailId, id}: Identified) => emailId || id;

/** The people ticked in a list, in the order in which they were. */
export function useTicked<T extends Identified>() {
  const [ticked, setTicked] = useState<readonly T[]>([]);
  const isTicked = (person: Identified) => ticked.some(other => keyOf(other) === keyOf(person));
  const toggle = (person: T) =>
    setTicked(
      isTicked(person) ? ticked.filter(other => keyOf(other) !== keyOf(person)) : [...ticked, person],
    );
  return {ticked, setTicked, isTicked, toggle};
}

/** The people now chosen: who was before stays as and where he is, the others follow. */
export function keepPlaces<T extends Identified>(before: readonly T[], chosen: readonly T[]): T[] {
  const wanted = new Map(chosen.map(person => [keyOf(person), person]));
  const kept = before.filter(person => wanted.delete(keyOf(person)));
  return [...kept, ...wanted.values()];
}
