import {useState} from 'react';
import {useDispatch, useSelector} from 'react-redux';
import type {Person} from '@/components/people/person';
import {createMessageActions} from '@/store/actions/createMessage';
import type {RootState} from '@/store/rootReducer';

/** The people whom a text finds; without a text, those met last. */
export function usePeopleSearch() {
  const dispatch = useDispatch();
  const [searchText, setText] = useState('');
  const people: readonly Person[] = useSelector(({createMessage}: RootState) =>
    searchText ? createMessage.contactlistData : createMessage.recentData,
  );
  return {
    searchText,
    people,
    begin() {
      setText('');
      dispatch(createMessageActions.getRecentContactList());
    },
    search(text: string) {
      setText(text);
      dispatch(createMessageActions.getContactList(text));
    },
  };
}
