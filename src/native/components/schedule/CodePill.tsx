import {StyleSheet, View} from 'react-native';
import {normalize} from '@/lib/normalize';
import type {ShownCode} from '@/lib/tasks';
import {Text} from '../Text';

/** A task's priority or status. */
export const CodePill = ({code}: {code: ShownCode}) => (
  <View style={[styles.pill, {backgroundColor: code.color}]}>
    <Text style={styles.text}>{code.title}</Text>
  </View>
);

const styles = StyleSheet.create({
  pill: {alignSelf: 'flex-start', paddingHorizontal: 14, paddingVertical: 5, borderRadius: 100},
  text: {fontSize: normalize(14), fontWeight: '500', color: 'white'},
});
