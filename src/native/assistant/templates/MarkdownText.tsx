import {memo, useMemo} from 'react';
import {StyleSheet, Text, type TextStyle} from 'react-native';
import Markdown, {MarkdownIt, type RenderRules} from 'react-native-markdown-display';
import {colors} from '@/lib/colors';
import {fontFamily} from '@/platform/fonts';
import {openLink} from '@/platform/links';

interface Props {
  text: string;
  /** To be created once. */
  style: TextStyle;
  numberOfLines?: number;
  /** Links react to taps; a text in a row that is a button itself has none. */
  hasLinks?: boolean;
}

// Pictures would load from wherever the writer likes.
const parser = new MarkdownIt({linkify: true}).disable('image');
const open = (address: string) => {
  void openLink(address);
  return false;
};
const look = StyleSheet.create({
  // A column as wide as its place: a text from right to left begins at its right.
  paragraph: {
    marginTop: 0,
    marginBottom: 0,
    flexDirection: 'column',
    flexWrap: 'nowrap',
    alignItems: 'stretch',
  },
  link: {color: colors.blue, textDecorationLine: 'underline'},
  inertLink: {textDecorationLine: 'none'},
});

/** A text with the simple formatting of markdown. */
export const MarkdownText = memo(function MarkdownText({
  text,
  style,
  numberOfLines,
  hasLinks = false,
}: Props) {
  const styles = useMemo(
    () => ({
      paragraph: look.paragraph,
      link: hasLinks ? look.link : look.inertLink,
      body: {fontFamily, ...style},
    }),
    [style, hasLinks],
  );
  const rules = useMemo(
    (): RenderRules => ({
      textgroup: (node, children) => (
        <Text key={node.key} numberOfLines={numberOfLines}>
          {children}
        </Text>
      ),
      ...(!hasLinks && {link: (node, children) => <Text key={node.key}>{children}</Text>}),
    }),
    [numberOfLines, hasLinks],
  );
  return (
    <Markdown markdownit={parser} rules={rules} style={styles} onLinkPress={open}>
      {numberOfLines ? text.replace(/\s+/g, ' ') : text}
    </Markdown>
  );
});
