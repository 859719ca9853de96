import {useState} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {LINE_HEIGHT, DescriptionText} from './message/DescriptionText';
import {Text} from './Text';

interface Props {
  /** Plain text or HTML. */
  text: string;
}

const FOLDED = Math.round(3 * LINE_HEIGHT);

/** A text of which only three lines are visible until the user taps "Read more". */
export function FoldedText({text}: Props) {
  const [isOpen, setOpen] = useState(false);
  const [height, setHeight] = useState(0);
  return (
    <View>
      <View style={!isOpen && styles.folded}>
        {/* This view keeps its full height, so that it can be measured while most of it is hidden. */}
        <View
          style={styles.whole}
          onLayout={({nativeEvent}) => setHeight(Math.floor(nativeEvent.layout.height))}
        >
          <DescriptionText>{text}</DescriptionText>
        </View>
      </View>
      {height > FOLDED && (
        <Pressable accessibilityRole="button" onPress={() => setOpen(!isOpen)} style={styles.more}>
          <Text style={styles.link}>{isOpen ? 'Read less' : 'Read more'}</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  folded: {maxHeight: FOLDED, overflow: 'hidden'},
  whole: {flexShrink: 0},
  more: {minHeight: 44, justifyContent: 'center', alignSelf: 'flex-start'},
  link: {fontSize: normalize(14), color: colors.blue},
});
