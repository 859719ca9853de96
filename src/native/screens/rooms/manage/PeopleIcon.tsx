import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** The icon before the field in which the user chooses the people of a room. */
export const PeopleIcon = () => (
  <View style={styles.icon}>
    <Icon name="People" size={normalize(24)} color={colors.color_202124} />
  </View>
);

const styles = StyleSheet.create({icon: {width: 36, height: 45, justifyContent: 'center'}});
