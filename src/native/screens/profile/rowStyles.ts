import {StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

export const rowStyles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 56, paddingHorizontal: 16},
  icon: {width: 24, alignItems: 'center'},
  text: {flex: 1, fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  pressed: {opacity: 0.5},
});
