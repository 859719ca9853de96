import {memo} from 'react';
import {Pressable, StyleSheet} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

interface Props {
  /** Without one there is no button. */
  text?: string;
  iconId?: string;
  onPress?: () => void;
}

export default memo(function PillButton({text, iconId, onPress}: Props) {
  if (!text) return null;
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={10}
      onPress={onPress}
      style={({pressed}) => [styles.pill, pressed && styles.pressed]}
    >
      {iconId && <Icon name={iconId} size={normalize(12)} color="white" />}
      <Text style={styles.text}>{text}</Text>
    </Pressable>
  );
});

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: normalize(25),
    paddingHorizontal: 12,
    borderRadius: 30,
    backgroundColor: colors.color_202124,
  },
  pressed: {opacity: 0.7},
  text: {color: 'white'},
});
