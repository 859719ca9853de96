import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';

/** A round, light background for an icon. */
export const RoundPicture = ({children}: {children: ReactNode}) => (
  <View style={styles.disc}>{children}</View>
);

const styles = StyleSheet.create({
  disc: {
    width: 96,
    height: 96,
    borderRadius: 48,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.blueLight,
  },
});
