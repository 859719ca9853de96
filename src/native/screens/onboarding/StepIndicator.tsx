import {StyleSheet, View} from 'react-native';
import {useTranslation} from 'react-i18next';
import {colors} from '@/lib/colors';

interface Props {
  /** The number of the current step, starting at 1. */
  position?: number;
  totalIndicator?: number;
}

/** Shows a bar for each step. The current one is darker. */
export function StepIndicator({position = 0, totalIndicator = 0}: Props) {
  const {t} = useTranslation();
  if (!totalIndicator) return null;
  return (
    <View
      style={styles.row}
      accessible
      accessibilityLabel={t('Step {{position}} of {{totalIndicator}}', {position, totalIndicator})}
    >
      {Array.from({length: totalIndicator}, (_, index) => (
        <View key={index} style={[styles.bar, index + 1 === position && styles.current]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', marginBottom: 20},
  bar: {minWidth: 16, height: 3, marginRight: 4, borderRadius: 70, backgroundColor: '#B6D4FE'},
  current: {backgroundColor: colors.blue},
});
