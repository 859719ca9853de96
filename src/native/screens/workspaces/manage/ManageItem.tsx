import {memo} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

interface Props {
  icon?: string;
  text?: string;
  rightArrow?: boolean;
  textColor?: string;
  iconColor?: string;
  onPress?: () => void;
}

/** A row in a list of settings. */
export const ManageItem = memo(function ManageItem({
  icon = '',
  text = '',
  rightArrow = false,
  textColor = colors.color_202124,
  iconColor = colors.color_202124,
  onPress,
}: Props) {
  return (
    <Pressable
      onPress={onPress}
      accessibilityRole="button"
      style={({pressed}) => [styles.row, pressed && styles.pressed]}
    >
      {icon !== '' && (
        <View style={styles.icon}>
          <Icon name={icon} size={normalize(22)} color={iconColor} />
        </View>
      )}
      <Text translate style={[styles.text, {color: textColor}]}>
        {text}
      </Text>
      {rightArrow && <Icon name="Right_Direction" size={normalize(12)} color={colors.zolvaGray} />}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 52, paddingHorizontal: 16},
  pressed: {backgroundColor: colors.greyLight},
  icon: {width: 24, alignItems: 'center'},
  text: {flex: 1, fontSize: normalize(16)},
});
