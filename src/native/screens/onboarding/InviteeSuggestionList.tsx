import {useEffect} from 'react';
import {StyleSheet} from 'react-native';
import {useDispatch, useSelector} from 'react-redux';
import {PeopleList} from '@/components/people/PeopleList';
import {without, type Person} from '@/components/people/person';
import {accountActions} from '@/store/actions/signin';
import type {RootState} from '@/store/rootReducer';

interface Props {
  searchName: string;
  /** The people who are chosen already. They aren't suggested. */
  tagsSelected: readonly Person[];
  addAttendees: (person: Person) => void;
}

/** Suggests colleagues whose name or e-mail address contains the typed text. */
export function InviteeSuggestionList({searchName, tagsSelected, addAttendees}: Props) {
  const dispatch = useDispatch();
  const contacts = useSelector(({createMessage}: RootState) => createMessage.contactlistData);
  useEffect(() => void dispatch(accountActions.getInvitiesList(searchName)), [dispatch, searchName]);
  return (
    <PeopleList
      people={without(contacts, tagsSelected)}
      onChoose={addAttendees}
      searchText={searchName}
      isSearch
      nameSize={16}
      emailSize={14}
      style={styles.list}
    />
  );
}

const styles = StyleSheet.create({list: {maxHeight: 200}});
