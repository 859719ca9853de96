import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** A row of a meeting's details, with an icon at the start. */
export const IconRow = ({icon, size = 22, children}: {icon: string; size?: number; children: ReactNode}) => (
  <View style={styles.row}>
    <View style={styles.icon}>
      <Icon name={icon} size={normalize(size)} color={colors.zolvaGray} />
    </View>
    <View style={styles.content}>{children}</View>
  </View>
);

const styles = StyleSheet.create({
  row: {flexDirection: 'row', paddingHorizontal: 16, paddingVertical: 6},
  icon: {width: 28, height: 44, marginRight: 12, alignItems: 'center', justifyContent: 'center'},
  content: {flex: 1, minHeight: 44, justifyContent: 'center'},
});
