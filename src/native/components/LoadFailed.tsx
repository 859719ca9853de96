import {StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from './Text';
import {Buttons} from './ZolvaButton';

interface Props {
  /** Begins the sentence, as "The members". */
  what: string;
  onRetry: () => void;
}

/** Stands where something could not be had from the server. */
export const LoadFailed = ({what, onRetry}: Props) => (
  <View style={styles.notice}>
    <Text accessibilityLiveRegion="polite" style={styles.text}>
      {what} could not be loaded.
    </Text>
    <Buttons.Basic text="Try again" onPress={onRetry} />
  </View>
);

const styles = StyleSheet.create({
  notice: {alignItems: 'center', gap: 16, padding: 24},
  text: {textAlign: 'center', fontSize: normalize(15), color: colors.zolvaGray},
});
