import {Pressable, StyleSheet, type StyleProp, type ViewStyle} from 'react-native';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {nothing} from '@/lib/empty';
import {normalize} from '@/lib/normalize';
import {Icon} from '../Icon';
import {Text} from '../Text';
import {BAR_ICON_COLOR} from './BarButton';

interface Props {
  /** Replaces the icon. */
  text?: string | null;
  hasText: boolean;
  /** Whether the button sends a voice clip. Then it appears where the microphone was. */
  isForClip?: boolean;
  isGreyed?: boolean;
  style?: StyleProp<ViewStyle>;
  onPress: () => void;
}

export const SendButton = ({text, hasText, isForClip, isGreyed, style, onPress}: Props) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={text || t('Send')}
    hitSlop={8}
    onPress={onPress}
    // If the user has released the microphone by mistake and holds it again to speak on, the unfinished clip isn't sent.
    // With `onLongPress`, React Native doesn't call `onPress` after a long press.
    onLongPress={isForClip ? nothing : undefined}
    delayLongPress={1000}
    style={({pressed}) => [styles.button, style, isGreyed && styles.greyed, pressed && styles.pressed]}
  >
    {text ? (
      <Text style={[styles.text, {color: hasText ? 'white' : BAR_ICON_COLOR}]}>{text}</Text>
    ) : (
      <Icon name="SendIcon" size={normalize(18)} color="white" />
    )}
  </Pressable>
);

const styles = StyleSheet.create({
  button: {
    minWidth: 35,
    height: 35,
    marginLeft: 16,
    borderRadius: 5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.blue,
  },
  greyed: {backgroundColor: '#E4E5E7'},
  pressed: {opacity: 0.7},
  text: {fontSize: normalize(15), fontWeight: '600', paddingHorizontal: 8},
});
