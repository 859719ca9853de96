import {useMemo} from 'react';
import {useSelector, useStore} from 'react-redux';
import {emptyArray} from '@/lib/empty';
import {createMessageActions} from '@/store/actions/createMessage';
import type {RootState} from '@/store/rootReducer';
import {without, type Person} from './person';

const chosenIn = ({createMessage}: RootState): readonly Person[] => createMessage.contactData ?? emptyArray;

/** The people picked so far. The store holds them: the screen around a picker reads them there. */
export function useChosenPeople() {
  const {dispatch, getState} = useStore<RootState>();
  const chosen = useSelector(chosenIn);
  const changes = useMemo(() => {
    const choose = (people: readonly Person[]) =>
      dispatch(createMessageActions.selectedContactList([...people]));
    // Two quick taps come before the next redraw, so both start from what the store holds.
    const others = (person: Person) => without(chosenIn(getState()), [person]);
    return {
      choose,
      add: (person: Person) => choose([...others(person), person]),
      remove: (person: Person) => choose(others(person)),
    };
  }, [dispatch, getState]);
  return {chosen, ...changes};
}
