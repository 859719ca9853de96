import {Pressable, ScrollView, StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import type {Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {titleOf} from '../templates/templateParts';
import {BORDER} from '../templates/templateConstants';

interface Props {
  quickReplies: readonly Fields[];
  onPress: (reply: Fields) => void;
}

/** Suggested answers, which the user sends with one tap. */
export const QuickReplies = ({quickReplies, onPress}: Props) =>
  quickReplies.length > 0 && (
    <ScrollView style={styles.box} contentContainerStyle={styles.row}>
      {quickReplies.map((reply, index) => (
        <Pressable
          key={index}
          onPress={() => onPress(reply)}
          accessibilityRole="button"
          style={({pressed}) => [styles.chip, pressed && styles.pressed]}
        >
          {({pressed}) => <Text style={[styles.text, pressed && styles.pressedText]}>{titleOf(reply)}</Text>}
        </Pressable>
      ))}
    </ScrollView>
  );

const styles = StyleSheet.create({
  // Leaves room for the question above. The last visible row is cut off, to show that there are more.
  box: {flexGrow: 0, maxHeight: 248},
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: 8,
    padding: 12,
    paddingBottom: 4,
  },
  chip: {
    maxWidth: '100%',
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderWidth: 1,
    borderColor: colors.zolvaGray,
    borderRadius: 22,
    backgroundColor: 'white',
  },
  pressed: {backgroundColor: colors.blue, borderColor: colors.blue},
  text: {fontSize: normalize(14), color: BORDER.TEXT_COLOR},
  pressedText: {color: 'white'},
});
