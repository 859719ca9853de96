import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {textOf, type Fields} from '@/lib/fromOthers';
import {STYLE_CONSTANTS} from './templateConstants';

/** A divider in the chat. It shows that a new subject starts, or that the session has expired. */
export const SwitchSkillTemplateView = ({switchPayload}: {switchPayload?: Fields}) =>
  switchPayload ? (
    <View style={styles.row}>
      <View style={styles.line} />
      <Text style={styles.text}>{` ${textOf(switchPayload.text) ?? ''} `}</Text>
      <View style={styles.line} />
    </View>
  ) : null;

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', marginVertical: 10},
  line: {flex: 1, minWidth: 16, height: 1, backgroundColor: STYLE_CONSTANTS.COLOR},
  text: {
    flexShrink: 1,
    marginHorizontal: 4,
    textAlign: 'center',
    fontSize: STYLE_CONSTANTS.TEXT_SIZE,
    color: STYLE_CONSTANTS.TEXT_COLOR,
  },
});
