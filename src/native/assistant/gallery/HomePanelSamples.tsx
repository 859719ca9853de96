import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {ChoiceRow} from '@/components/ChoiceRow';
import {Text} from '@/components/Text';
import {Account, AccountManager} from '@/database';
import {appSettings} from '@/platform/serverConfig';
import {HomePanelView} from '../home/AssistantHomePanel';

const dana = {id: 'me', fName: 'Dana', lName: 'Reyes'};
const at = (hours: number, minutes = 0) => new Date().setHours(hours, minutes, 0, 0);
const meeting = (title: string, start: number, minutes: number, more?: object) => ({
  eventId: title,
  title,
  color: '#4F7DF3',
  duration: {start, end: start + minutes * 60_000},
  ...more,
});
const responseData = {
  summary: {meetingRequestsFollowUpCount: 2, overdueTasksCount: 120, unreadEmailsCount: 5},
  tasks: {data: [{}, {}, {}]},
  events: {
    data: [
      meeting('Stand-up', at(9, 30), 15),
      meeting('Launch review', at(12), 60, {
        icon: `${appSettings.emojiUrl}1f680.png`,
        iconSize: 'other',
        iconShape: 'circle-img',
      }),
      meeting('A long talk about how the new office could be furnished', at(14), 90, {color: '#28A745'}),
      meeting('Customer call', at(16), 30),
      meeting('Coffee with Zuri', at(17), 30),
    ],
  },
};
const utterances = [
  'What meetings do I have today?',
  'Show my tasks',
  'Find a colleague who knows how to book a train to Valencia',
  'Who is away?',
  'What can you do?',
].map(title => ({title, payload: title}));
const panneslData = {widgets: [{id: 'helpUtterances', utterances}]};

const states = {
  full: {responseData, panneslData},
  empty: {responseData: {summary: {}}},
  failed: {panneslData},
  loading: undefined,
};
type Name = keyof typeof states;

/** The assistant's home panel in several states, with the last tapped item below. */
export function HomePanelSamples() {
  // Signs in a sample user, because the greeting contains the user's name.
  useState(() => (AccountManager.accounts = [new Account(dana as never, {} as never)]));
  const [name, setName] = useState<Name>('full');
  const [lastTap, setLastTap] = useState('');
  return (
    <View>
      <View style={styles.states}>
        {(Object.keys(states) as Name[]).map(one => (
          <ChoiceRow key={one} text={one} isChosen={one === name} onPress={() => setName(one)} />
        ))}
      </View>
      <View style={styles.panel}>
        <HomePanelView
          key={name}
          answers={states[name]}
          nBell={name === 'full' ? 12 : 0}
          onRetry={() => setName('full')}
          onItemPress={item => setLastTap(JSON.stringify(item))}
        />
      </View>
      <Text>{lastTap}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  states: {flexDirection: 'row', flexWrap: 'wrap'},
  panel: {height: 640},
});
