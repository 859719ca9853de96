import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {textOf, type Fields} from '@/lib/fromOthers';
import {frames} from './templateParts';
import {STYLE_CONSTANTS} from './templateConstants';

/** The answer of one of the bot's skills, without any formatting. */
export const SkillResponseTemplateView = ({skillResponsePayload}: {skillResponsePayload?: Fields}) =>
  skillResponsePayload ? (
    <View style={[frames.thin, styles.box]}>
      <Text style={styles.text}>{textOf(skillResponsePayload.text)}</Text>
    </View>
  ) : null;

const styles = StyleSheet.create({
  box: {justifyContent: 'center', minHeight: 44, padding: 10},
  text: {fontSize: STYLE_CONSTANTS.TEXT_SIZE, color: STYLE_CONSTANTS.TEXT_COLOR},
});
