import {useEffect, useRef, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {Provider, useDispatch, useSelector} from 'react-redux';
import {ParticipantPicker} from '@/components/people/ParticipantPicker';
import {RecipientPicker} from '@/components/people/RecipientPicker';
import {Text} from '@/components/Text';
import {ZolvaButton} from '@/components/ZolvaButton';
import type {Boards} from '@/database';
import {createMessageActionTypes as types} from '@/store/actions/createMessage';
import type {RootState} from '@/store/rootReducer';
import {store} from '@/store/store';
import type {ChatOptionsRef} from '../chats/conversation/chatOptionsHost';
import {ForwardButtons} from '../contract/ForwardButtons';
import {ChatOptionsSheet} from '../chats/options/ChatOptionsSheet';

const PEOPLE = [
  ['Amal', 'Haddad', '#8e44ad'],
  ['Kenji', 'Mori', '#e67e22'],
  ['Rosa', 'Bianchi', '#2ecc71'],
  ['Maximiliana Theodora', 'von Wolkenstein-Trostburg', '#3498db'],
  ['عمر', 'الخطيب', '#2E9E5B'],
  ['Mira', '', '#DD3646'],
].map(([fN, lN, color], index) => ({id: `p${index}`, fN, lN, color, emailId: `person${index}@example.com`}));

/** Answers every search with everybody, since no server does here. */
function useAnswers() {
  const dispatch = useDispatch();
  const chosen = useSelector(({createMessage}: RootState) => createMessage.contactData);
  useEffect(() => {
    const answer = () => {
      dispatch({type: types.CONTACT_LIST_SUCCESSFUL, payload: [...PEOPLE]});
      dispatch({
        type: types.RECENT_CONTACT_LIST_SUCCESSFUL,
        payload: PEOPLE.map(one => ({...one, type: 'recent'})),
      });
    };
    answer();
    const timer = setInterval(answer, 1000);
    return () => clearInterval(timer);
  }, [dispatch]);
  return chosen?.map(({fN}) => fN).join(', ');
}

function Recipients() {
  const chosen = useAnswers();
  return (
    <View style={styles.page}>
      <RecipientPicker visible showAutoDrop />
      <Text>Chosen: {chosen}</Text>
    </View>
  );
}
function Participants() {
  const chosen = useAnswers();
  return (
    <View style={styles.page}>
      <ParticipantPicker />
      <Text>Chosen: {chosen}</Text>
    </View>
  );
}

const CHATS: Record<string, Partial<Boards>> = {
  'Direct chat': {type: 'directChat', star: true, unreadCount: 2},
  'Group chat': {type: 'groupChat', notifications: {mute: {till: Date.now() + 3600_000}}},
  'Group chat that was left': {type: 'groupChat', isMember: false},
};
const nothing = () => {};

function Options({name, board}: {name: string; board: Partial<Boards>}) {
  const sheet = useRef<ChatOptionsRef>(null);
  const [heard, setHeard] = useState('');
  return (
    <>
      <ZolvaButton text={`${name}${heard}`} onPress={() => sheet.current?.openBottomDrawer()} />
      <ChatOptionsSheet
        ref={sheet}
        board={board as Boards}
        isParticipantFound={board.isMember !== false}
        gotoMessage={nothing}
        gotoLatestMessage={nothing}
        composeBarDiscardAlert={async () => {}}
        clearComposebar={nothing}
        startSelection={() => setHeard(': selecting')}
        setLoading={isLoading => setHeard(isLoading ? ': loading' : '')}
      />
    </>
  );
}

export const RecipientSamples = () => (
  <Provider store={store}>
    <Recipients />
  </Provider>
);
export const ParticipantSamples = () => (
  <Provider store={store}>
    <Participants />
  </Provider>
);
export const ChatOptionsSamples = () => (
  <Provider store={store}>
    <View style={styles.buttons}>
      {Object.entries(CHATS).map(([name, board]) => (
        <Options key={name} name={name} board={board} />
      ))}
    </View>
  </Provider>
);

export function ForwardSamples() {
  const [pressed, setPressed] = useState('');
  return (
    <View style={styles.buttons}>
      <ForwardButtons forwardList={() => setPressed('Forward')} onCancle={() => setPressed('Cancel')} />
      <Text>Pressed: {pressed}</Text>
    </View>
  );
}

const styles = StyleSheet.create({page: {marginHorizontal: -12, minHeight: 500}, buttons: {gap: 12}});
