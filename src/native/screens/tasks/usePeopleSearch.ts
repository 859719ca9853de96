import {useState} from 'react';
import {useDispatch, useSelector} from 'react-redux';
import type {Person} from '@/components/people/person';
import {useFoundPeople} from '@/components/people/useFoundPeople';
import {createMessageActions} from '@/store/actions/people';
import type {RootState} from '@/store/rootReducer';

/** The people whom a text finds; without a text, those met last. */
export function usePeopleSearch() {
  const dispatch = useDispatch();
  const [searchText, setText] = useState('');
  const [found, find] = useFoundPeople();
  const recent: readonly Person[] = useSelector(({createMessage}: RootState) => createMessage.recentData);
  return {
    searchText,
    people: searchText ? found : recent,
    begin() {
      setText('');
      dispatch(createMessageActions.getRecentContactList());
    },
    search(text: string) {
      setText(text);
      find(text);
    },
  };
}
