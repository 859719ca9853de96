import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

export const StepText = ({title, text}: {title: string; text?: string}) => (
  <View style={styles.box}>
    <Text style={[styles.text, styles.title]} accessibilityRole="header">
      {title}
    </Text>
    {text && <Text style={styles.text}>{text}</Text>}
  </View>
);

const styles = StyleSheet.create({
  box: {gap: 6, marginBottom: 24},
  text: {fontSize: normalize(18), lineHeight: normalize(25), color: colors.zolvaGray},
  title: {fontWeight: '600', color: colors.color_202124},
});
