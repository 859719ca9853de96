import {StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from '../Text';

/** Shown instead of a chat, room or post that isn't stored, or that was deleted while its screen was open. */
export const NotAvailable = ({what}: {what: 'chat' | 'room' | 'post'}) => (
  <Text translate accessibilityLiveRegion="polite" style={styles.notice}>
    {`This ${what} isn’t available`}
  </Text>
);

const styles = StyleSheet.create({
  notice: {flex: 1, paddingTop: 80, textAlign: 'center', fontSize: normalize(16), color: colors.zolvaGray},
});
