import {Pressable, StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

interface Props {
  /** Text before the link. */
  question?: string;
  text: string;
  onPress: () => void;
}

/** A centred link, with an optional text before it. */
export const TextLink = ({question, text, onPress}: Props) => (
  <View style={styles.row}>
    {question && <Text style={styles.question}>{question}</Text>}
    <Pressable
      onPress={onPress}
      accessibilityRole="link"
      style={({pressed}) => [styles.link, pressed && styles.pressed]}
    >
      <Text style={styles.text}>{text}</Text>
    </Pressable>
  </View>
);

const styles = StyleSheet.create({
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center'},
  question: {fontSize: normalize(14), color: colors.zolvaGray, textAlign: 'center'},
  link: {minHeight: 44, minWidth: 44, paddingHorizontal: 5, alignItems: 'center', justifyContent: 'center'},
  pressed: {opacity: 0.5},
  text: {fontSize: normalize(14), fontWeight: '600', color: colors.blue},
});
