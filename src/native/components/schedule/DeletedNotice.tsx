import {StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** Tells the user that the item on the screen was deleted. */
export const DeletedNotice = ({children}: {children: string}) => (
  <Text accessibilityLiveRegion="polite" style={styles.note}>
    {children}
  </Text>
);

const styles = StyleSheet.create({
  note: {
    padding: 12,
    fontSize: normalize(15),
    fontWeight: '500',
    textAlign: 'center',
    color: colors.color_DD3646,
    backgroundColor: '#FDECEE',
  },
});
