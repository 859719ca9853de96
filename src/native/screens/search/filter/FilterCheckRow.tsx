import type {ReactNode} from 'react';
import {Pressable, StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import {CheckMark} from '@/components/ZolvaCheckBox';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

interface Props {
  text: string;
  isChecked: boolean;
  onPress: () => void;
  /** A picture shown before the text. */
  children?: ReactNode;
}

export const FilterCheckRow = ({text, isChecked, onPress, children}: Props) => (
  <Pressable
    role="checkbox"
    aria-checked={isChecked}
    accessibilityLabel={text}
    onPress={onPress}
    style={({pressed}) => [styles.row, pressed && styles.pressed]}
  >
    <CheckMark isChecked={isChecked} />
    {children}
    <Text numberOfLines={1} style={styles.text}>
      {text}
    </Text>
  </Pressable>
);

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', minHeight: 46, gap: 10, paddingHorizontal: 14},
  pressed: {backgroundColor: colors.greyLight},
  text: {flex: 1, fontSize: normalize(15), color: colors.color_202124},
});
