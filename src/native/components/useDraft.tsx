import {useCallback, useRef, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {
  disputed,
  settled,
  withArrived,
  withNewest,
  type Draft,
  type FormPart,
  type Shared,
} from '@/lib/formDrafts';
import {normalize} from '@/lib/normalize';
import {ZolvaConfirm} from './ConfirmationModal';
import {Text} from './Text';

/**
 * The form of something that others may change while it is open. What the user leaves alone follows them; where both
 * have changed the same, the user has the say.
 */
export function useDraft<Form extends object>(shared: Shared<Form>, start: () => Form) {
  const [draft, setDraft] = useState<Draft<Form>>(() => {
    const form = start();
    return {form, before: form};
  });
  /** A save comes later, and may find the screen gone. */
  const latest = useRef(draft);
  const put = useCallback((next: Draft<Form>) => {
    latest.current = next;
    setDraft(next);
  }, []);
  const change = useCallback(
    (changes: Partial<Form>) => put({...latest.current, form: {...latest.current.form, ...changes}}),
    [put],
  );
  /** What was given to be saved; its answer may have been lost. */
  const sent = useRef<Draft<Form>[]>([]);
  const take = useCallback(
    (newest: Form) =>
      put(withNewest(shared, withArrived(shared, latest.current, newest, sent.current), newest)),
    [put, shared],
  );
  /** Whether all can be saved on top of the newest. If not, the user is asked, and the answer saves again. */
  const agree = (newest: Form, save: () => void): boolean => {
    take(newest);
    const parts = disputed(shared, latest.current, newest);
    if (parts.length === 0) {
      sent.current.push(latest.current);
      return true;
    }
    askWhose(shared.name(latest.current.before), parts, latest.current.form, newest, winner => {
      put(settled(latest.current, newest, parts, winner));
      save();
    });
    return false;
  };
  return {form: draft.form, latest, change, take, agree};
}

const WINNERS = [
  {id: 'mine', text: 'Save mine', color: colors.blue, textColor: 'white'},
  {id: 'theirs', text: 'Take theirs', borderColor: '#BDC1C6'},
  {id: 'cancel', text: 'Cancel', borderColor: 'white'},
] as const;

/** Shows both versions, and asks which one is to stay. */
export const askWhose = <Form,>(
  name: string,
  parts: readonly Pick<FormPart<Form>, 'label' | 'text'>[],
  mine: Form,
  theirs: Form,
  settle: (winner: 'mine' | 'theirs') => void,
  asker?: object,
) =>
  ZolvaConfirm.confirm({
    asker,
    outlivesScreen: true, // what was typed would be lost
    headerText: `Somebody else has changed ${name ? `"${name}"` : 'this'} meanwhile`,
    content: parts.map(({label, text}) => (
      <View key={label} style={styles.part}>
        <Text style={styles.label}>{label}</Text>
        <Version whose="Yours" text={text(mine)} />
        <Version whose="Theirs" text={text(theirs)} />
      </View>
    )),
    options: [...WINNERS],
    onOptionClick: ({id}) => {
      if (id !== 'cancel') settle(id as 'mine' | 'theirs');
    },
  });

const Version = ({whose, text}: {whose: string; text: string}) => (
  <View style={styles.version}>
    <Text style={styles.whose}>{whose}</Text>
    <Text selectable style={styles.text}>
      {text || '(Empty)'}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  part: {gap: 8, marginBottom: 20},
  label: {fontSize: normalize(15), fontWeight: '600', color: colors.color_202124},
  version: {gap: 2, paddingLeft: 10, borderLeftWidth: 3, borderLeftColor: '#BDC1C6'},
  whose: {fontSize: normalize(13), color: colors.zolvaGray},
  text: {fontSize: normalize(15), lineHeight: normalize(21), color: colors.color_202124},
});
