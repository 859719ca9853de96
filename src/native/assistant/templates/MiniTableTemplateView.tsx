import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {frames} from './templateParts';
import {STYLE_CONSTANTS} from './templateConstants';

/** The name of one record, and its fields below. */
export function MiniTableTemplateView({tablesPayload}: {tablesPayload?: Fields}) {
  const record = objectsOf<Fields>(tablesPayload?.elements)?.[0];
  if (!record) return null;
  const {primary, additional} = record;
  return (
    <View style={[frames.thin, styles.box]}>
      <Text style={[styles.text, styles.title]}>{textOf(Array.isArray(primary) && primary[0])}</Text>
      {Array.isArray(additional) &&
        additional.filter(Array.isArray).map(([label, value], index) => (
          <View key={index} style={styles.line}>
            <Text style={[styles.text, styles.half]}>{textOf(label)}</Text>
            <Text style={[styles.text, styles.half]}>{textOf(value)}</Text>
          </View>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {gap: 6, padding: 10},
  text: {fontSize: STYLE_CONSTANTS.TEXT_SIZE, color: STYLE_CONSTANTS.TEXT_COLOR},
  title: {fontWeight: 'bold'},
  line: {flexDirection: 'row', gap: 8},
  half: {flex: 1, fontWeight: '400'},
});
