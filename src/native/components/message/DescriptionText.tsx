import {StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from '../Text';
import {readWritten} from './cleanHtml';
import {HtmlText} from './HtmlText';

const SIZE = normalize(16);
export const LINE_HEIGHT = SIZE * 1.4;

/** Shows a description from other people, which can be plain text or HTML. */
export function DescriptionText({children}: {children: string}) {
  const {text, isHtml} = readWritten(children);
  return isHtml ? (
    <HtmlText>{children}</HtmlText>
  ) : (
    <Text selectable style={styles.text}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create({
  text: {fontSize: SIZE, lineHeight: LINE_HEIGHT, color: colors.color_202124},
});
