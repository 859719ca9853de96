import {Pressable, StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from './Text';

interface Props {
  text: string;
  onPress: () => void;
  /** Grey while a press would have nothing to do. */
  isActive: boolean;
  /** A grey button takes no presses, either. */
  disabled?: boolean;
}

/** The word at the right end of a header that finishes what the screen is for. */
export const HeaderButton = ({text, onPress, isActive, disabled}: Props) => (
  <Pressable
    accessibilityRole="button"
    disabled={disabled}
    onPress={onPress}
    style={({pressed}) => [styles.button, pressed && styles.pressed]}
  >
    <Text translate style={[styles.text, isActive && styles.active]}>
      {text}
    </Text>
  </Pressable>
);

const styles = StyleSheet.create({
  button: {
    minWidth: 44,
    minHeight: 44,
    paddingHorizontal: 10,
    borderRadius: 5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: {backgroundColor: 'rgba(0,0,0,0.05)'},
  text: {fontSize: normalize(16), fontWeight: '500', color: 'grey'},
  active: {color: colors.blue},
});
