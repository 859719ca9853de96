import {Pressable, StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

interface Props {
  text: string;
  /** The colour alone: what a press does is up to the screen. */
  isActive?: boolean;
  onPress: () => void;
}

/** The step onwards, at the end of a header. */
export const HeaderAction = ({text, isActive = true, onPress}: Props) => (
  <Pressable onPress={onPress} accessibilityRole="button" style={styles.action}>
    <Text style={[styles.text, !isActive && styles.quiet]}>{text}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  action: {minWidth: 44, minHeight: 44, justifyContent: 'center', paddingHorizontal: 10},
  text: {fontSize: normalize(16), fontWeight: '600', color: colors.blue},
  quiet: {color: '#9AA0A6'},
});
