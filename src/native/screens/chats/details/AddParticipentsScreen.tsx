import {StyleSheet} from 'react-native';
import type {StackScreenProps} from '@react-navigation/stack';
import {SafeAreaView} from 'react-native-safe-area-context';
import {useDispatch} from 'react-redux';
import {Header} from '@/components/Header';
import {HeaderAction} from '@/components/HeaderAction';
import {personId, type Person} from '@/components/people/person';
import {RecipientPicker} from '@/components/people/RecipientPicker';
import {useChosenPeople} from '@/components/people/useChosenPeople';
import type {Boards} from '@/database';
import {emptyArray} from '@/lib/empty';
import {closeScreen} from '@/lib/navigationService';
import {showToast} from '@/lib/toast';
import {previewActions} from '@/store/actions/preview';

export type AddPeopleParams = {
  thread: Boards;
  /** Those in the chat already. */
  participants?: readonly Person[];
};

/** Brings more people into a chat. */
export function AddParticipentsScreen({navigation, route}: StackScreenProps<{add: AddPeopleParams}, 'add'>) {
  const dispatch = useDispatch();
  const {chosen} = useChosenPeople();
  const {thread, participants = emptyArray} = route.params;

  const add = () => {
    const addMembers = chosen.map(person => ({userId: person.id || personId(person)}));
    const callBack = () => {
      showToast('Added member(s) successfully');
      closeScreen(navigation);
    };
    dispatch(previewActions.addParticipants(thread._id, {addMembers}, {contacts: chosen, callBack}));
  };

  return (
    <SafeAreaView style={styles.screen}>
      <Header
        navigation={navigation}
        title="Add People"
        goBack
        rightContent={<HeaderAction text="Done" isActive={chosen.length > 0} onPress={add} />}
      />
      <RecipientPicker visible extraFilter={participants} removeExistingUser editGroupName={false} />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({screen: {flex: 1, backgroundColor: 'white'}});
