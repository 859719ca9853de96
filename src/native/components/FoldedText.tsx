import {useState} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {HtmlText} from './message/HtmlText';
import {Text} from './Text';

interface Props {
  /** Plain text or HTML. */
  text: string;
}

const SIZE = normalize(16);
const LINE = SIZE * 1.4;
const FOLDED = Math.round(3 * LINE);

const isHtml = (text: string) => /<[^>]+>|&lt/.test(text);

/** A long text that shows three lines until the reader wants the rest. */
export function FoldedText({text}: Props) {
  const [isOpen, setOpen] = useState(false);
  const [height, setHeight] = useState(0);
  return (
    <View>
      <View style={!isOpen && styles.folded}>
        {/* Measured at its full height, also while most of it is hidden. */}
        <View
          style={styles.whole}
          onLayout={({nativeEvent}) => setHeight(Math.floor(nativeEvent.layout.height))}
        >
          {isHtml(text) ? (
            <HtmlText>{text}</HtmlText>
          ) : (
            <Text selectable style={styles.text}>
              {text}
            </Text>
          )}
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
  text: {fontSize: SIZE, lineHeight: LINE, color: colors.color_202124},
  more: {minHeight: 44, justifyContent: 'center', alignSelf: 'flex-start'},
  link: {fontSize: normalize(14), color: colors.blue},
});
