import {StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** A grey label for a due date or time. */
export const GreyChip = ({children}: {children: string}) => <Text style={styles.chip}>{children}</Text>;

const styles = StyleSheet.create({
  chip: {
    alignSelf: 'flex-start',
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 4,
    overflow: 'hidden',
    fontSize: normalize(15),
    color: colors.color_202124,
    backgroundColor: colors.grey,
  },
});
