import {Pressable, type PressableProps, type StyleProp, type ViewStyle} from 'react-native';
import {t} from '@/i18n';
import {normalize} from '@/lib/normalize';
import {Icon} from '../Icon';

export const BAR_ICON_COLOR = '#BDC1C6';

interface Props extends Omit<PressableProps, 'style' | 'children'> {
  name: string;
  label: string;
  color?: string;
  style?: StyleProp<ViewStyle>;
}

export const BarButton = ({name, label, color = BAR_ICON_COLOR, style, ...pressable}: Props) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={t(label)}
    hitSlop={4}
    style={({pressed}) => [style, pressed && {opacity: 0.5}]}
    {...pressable}
  >
    <Icon name={name} size={normalize(22)} color={color} />
  </Pressable>
);
