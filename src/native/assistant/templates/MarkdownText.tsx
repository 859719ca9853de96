import {memo, useMemo} from 'react';
import {StyleSheet, Text, type TextStyle} from 'react-native';
import Markdown, {MarkdownIt, type ASTNode, type RenderRules} from 'react-native-markdown-display';
import ParsedText, {type ParseShape} from 'react-native-parsed-text';
import {colors} from '@/lib/colors';
import {shownPart} from '@/lib/fromOthers';
import {codeFontFamily, fontFamily} from '@/platform/fonts';
import {openLink} from '@/platform/links';

interface Props {
  text: string;
  /** To be created once. */
  style: TextStyle;
  numberOfLines?: number;
  /** The text as it is written. */
  isPlain?: boolean;
  /** Knows emphasis, links and blocks of code alone; where the lines are counted, not even those blocks. */
  isInline?: boolean;
  /** Links react to taps; a text in a row that is a button itself has none. */
  hasLinks?: boolean;
  /** How links, quotes, tables and the like look. To be created once. */
  looks?: Record<string, TextStyle>;
  /** Other stretches that react to taps. To be created once. */
  patterns?: ParseShape[];
}

// Pictures would load from wherever the writer likes.
const parser = new MarkdownIt({linkify: true}).disable('image');
const blockRules = ['blockquote', 'code', 'heading', 'hr', 'lheading', 'list', 'reference', 'table'];
/** For texts without headings, lists, rules and the like: what looks like one stands as it was written. */
const inlineParser = new MarkdownIt({linkify: true}).disable(['image', 'autolink', ...blockRules]);
/** The same where the lines are counted, and code has no block of its own. */
const lineParser = new MarkdownIt({linkify: true}).disable(['image', 'autolink', 'fence', ...blockRules]);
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
const code = {fontFamily: codeFontFamily, fontWeight: '500', backgroundColor: '#DDDDDD'} as const;
// Headings and code that fit among the lines of a chat.
const blocks = StyleSheet.create({
  heading1: {fontSize: 20, fontWeight: '600'},
  heading2: {fontSize: 18, fontWeight: '600'},
  heading3: {fontSize: 16, fontWeight: '600'},
  code_inline: {...code, padding: 0, borderWidth: 0},
  code_block: {...code, borderWidth: 0},
  fence: {...code, borderWidth: 0},
});

/** A text with the simple formatting of markdown. */
export const MarkdownText = memo(function MarkdownText({
  text: written,
  style,
  numberOfLines,
  isPlain = false,
  isInline = false,
  hasLinks = false,
  looks,
  patterns,
}: Props) {
  const styles = useMemo(
    () => ({
      ...blocks,
      paragraph: look.paragraph,
      link: hasLinks ? look.link : look.inertLink,
      body: {gap: 6, fontFamily, ...style},
      ...looks,
    }),
    [style, hasLinks, looks],
  );
  const rules = useMemo(
    (): RenderRules => ({
      textgroup: (node, children) => (
        <Text key={node.key} numberOfLines={numberOfLines}>
          {children}
        </Text>
      ),
      ...(patterns && {
        text: ({key, content}, parents, _, __, inherited) =>
          (parents as unknown as ASTNode[]).some(({type}) => type === 'link') ? (
            <Text key={key} style={inherited}>
              {content}
            </Text>
          ) : (
            <ParsedText key={key} style={inherited} parse={patterns}>
              {content}
            </ParsedText>
          ),
      }),
      ...(!hasLinks && {link: (node, children) => <Text key={node.key}>{children}</Text>}),
    }),
    [numberOfLines, hasLinks, patterns],
  );
  const text = shownPart(written, numberOfLines);
  if (isPlain) {
    return (
      <Text numberOfLines={numberOfLines} style={[{fontFamily}, style]}>
        {text}
      </Text>
    );
  }
  return (
    <Markdown
      markdownit={numberOfLines ? lineParser : isInline ? inlineParser : parser}
      rules={rules}
      style={styles}
      onLinkPress={open}
    >
      {numberOfLines ? text.replace(/\s+/g, ' ') : text}
    </Markdown>
  );
});
