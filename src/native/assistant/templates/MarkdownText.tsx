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
  /** Create this object once. A new object at each render would also rerender the text each time. */
  style: TextStyle;
  numberOfLines?: number;
  /** Whether the text is shown as typed, without any formatting. */
  isPlain?: boolean;
  /** Whether only emphasis, links and code are formatted, but no headings, lists or tables. */
  isInline?: boolean;
  /** Whether links react to taps. Leave this out if the text is inside a button. */
  hasLinks?: boolean;
  /** The styles of links, quotes, tables and so on. Create this object once. */
  looks?: Record<string, TextStyle>;
  /**
   * Patterns for parts of the text that react to taps. Links don't need a pattern. Create this array once.
   * Otherwise each render formats the text again.
   */
  patterns?: ParseShape[];
}

// Images are disabled, because the author of a text could make the app load them from any server.
const parser = new MarkdownIt({linkify: true}).disable('image');
const blockRules = ['blockquote', 'code', 'heading', 'hr', 'lheading', 'list', 'reference', 'table'];
/** The parser for `isInline`. It shows headings, lists and the like as typed. */
const inlineParser = new MarkdownIt({linkify: true}).disable(['image', 'autolink', ...blockRules]);
/** The parser for texts with `numberOfLines`. It shows headings, lists, code blocks and the like as typed. */
const lineParser = new MarkdownIt({linkify: true}).disable(['image', 'autolink', 'fence', ...blockRules]);
const open = (address: string) => {
  void openLink(address);
  return false;
};
const look = StyleSheet.create({
  // Stretches the text to the full width of the paragraph, so that right-to-left text starts at the right
  // edge.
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
// Smaller headings and code, to suit the text size of a chat.
const blocks = StyleSheet.create({
  heading1: {fontSize: 20, fontWeight: '600'},
  heading2: {fontSize: 18, fontWeight: '600'},
  heading3: {fontSize: 16, fontWeight: '600'},
  code_inline: {...code, padding: 0, borderWidth: 0},
  code_block: {...code, borderWidth: 0},
  fence: {...code, borderWidth: 0},
});

/** A text with Markdown formatting. */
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
