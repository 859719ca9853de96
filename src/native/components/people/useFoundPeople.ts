import {useCallback, useState} from 'react';
import {useDispatch} from 'react-redux';
import {emptyArray} from '@/lib/empty';
import {createMessageActions} from '@/store/actions/people';
import type {Person} from './person';

/**
 * Returns the results of the last search for people, and a function that starts a search. An empty text finds
 * everybody.
 */
export function useFoundPeople() {
  const dispatch = useDispatch();
  const [found, setFound] = useState<readonly Person[]>(emptyArray);
  const find = useCallback(
    (text: string) => void dispatch(createMessageActions.getContactList(text, setFound)),
    [dispatch],
  );
  return [found, find] as const;
}
