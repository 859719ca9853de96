import {memo, useMemo} from 'react';
import {StyleSheet, type StyleProp, type TextStyle} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {markedRuns} from './markedRuns';

interface Props {
  children?: string;
  numberOfLines?: number;
  isBold?: boolean;
  /** Whether to highlight the words that were searched for. */
  showsMarks?: boolean;
  style?: StyleProp<TextStyle>;
}

/** Shows the text of a search result. The words that were searched for can be highlighted. */
export const MarkedText = memo(function MarkedText({
  children,
  numberOfLines,
  isBold,
  showsMarks,
  style,
}: Props) {
  const runs = useMemo(() => markedRuns(children), [children]);
  const look = [styles.text, isBold && styles.bold, style];
  return (
    <Text numberOfLines={numberOfLines} style={look}>
      {runs.map(({text, isMarked}, at) =>
        isMarked && showsMarks ? (
          <Text key={at} style={[look, styles.marked]}>
            {text}
          </Text>
        ) : (
          text
        ),
      )}
    </Text>
  );
});

const styles = StyleSheet.create({
  text: {fontSize: normalize(16), lineHeight: normalize(22), fontWeight: '400', color: colors.color_202124},
  bold: {fontWeight: '600'},
  marked: {backgroundColor: '#FFED96'},
});
