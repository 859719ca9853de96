import {StyleSheet} from 'react-native';
import {ParticipantPicker} from '@/components/people/ParticipantPicker';
import type {ChosenPeople} from '@/components/people/useChosenPeople';
import {colors} from '@/lib/colors';

const noLabel = () => null;

/** Chooses the people of a new chat that begins with a forwarded message or a shared item. */
export const NewChatPicker = ({people}: {people: ChosenPeople}) => (
  <ParticipantPicker
    people={people}
    autoFocus
    fromShare
    searchLeftContent={noLabel}
    inputStyles={styles.field}
  />
);

const styles = StyleSheet.create({
  field: {marginBottom: 14, padding: 8, borderWidth: 1, borderRadius: 4, borderColor: colors.blue},
});
