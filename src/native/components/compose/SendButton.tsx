import {Pressable, StyleSheet, type StyleProp, type ViewStyle} from 'react-native';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Icon} from '../Icon';
import {Text} from '../Text';
import {BAR_ICON_COLOR} from './BarButton';

interface Props {
  /** Replaces the icon. */
  text?: string | null;
  hasText: boolean;
  isGreyed?: boolean;
  style?: StyleProp<ViewStyle>;
  onPress: () => void;
}

export const SendButton = ({text, hasText, isGreyed, style, onPress}: Props) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={text || t('Send')}
    hitSlop={8}
    onPress={onPress}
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
