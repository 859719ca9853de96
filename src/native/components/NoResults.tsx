import {StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from './Text';

export const NoResults = () => <Text style={styles.text}>No results found</Text>;

const styles = StyleSheet.create({
  text: {padding: 24, textAlign: 'center', fontSize: normalize(15), color: colors.zolvaGray},
});
