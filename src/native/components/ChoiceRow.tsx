import {Pressable, StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from './Text';

interface Props {
  text: string;
  isChosen?: boolean;
  onPress: () => void;
}

/** One of several texts in a sheet, from which the user chooses one. */
export const ChoiceRow = ({text, isChosen = false, onPress}: Props) => (
  <Pressable
    accessibilityRole="button"
    aria-selected={isChosen}
    onPress={onPress}
    style={({pressed}) => [styles.row, isChosen && styles.chosen, pressed && styles.pressed]}
  >
    <Text numberOfLines={1} style={styles.text}>
      {text}
    </Text>
  </Pressable>
);

const styles = StyleSheet.create({
  row: {minHeight: 46, justifyContent: 'center', paddingHorizontal: 16},
  chosen: {backgroundColor: colors.grey},
  pressed: {opacity: 0.5},
  text: {fontSize: normalize(16), color: colors.color_202124},
});
