import {memo, useMemo} from 'react';
import {StyleSheet, View, type TextStyle} from 'react-native';
import type {ParseShape} from 'react-native-parsed-text';
import {colors} from '@/lib/colors';
import {EMAIL, PHONE} from '@/lib/textPatterns';
import {showAlert} from '@/platform/alert';
import {openLink} from '@/platform/links';
import {userText, type ChatItem} from './messageParts';
import {MarkdownText} from './templates/MarkdownText';
import type {BubblePosition} from './Time';

export interface UserMessageTextProps {
  currentMessage?: ChatItem;
  position?: BubblePosition;
  /** Button titles of the dialog for a tapped phone number: call, send a text message, cancel. */
  optionTitles?: string[];
  /** Returns patterns for further parts of the text that react to taps. Called with the style of links. */
  parsePatterns?: (linkStyle: TextStyle) => ParseShape[];
  linkStyle?: Partial<Record<BubblePosition, TextStyle>>;
}

const OPTIONS = ['Call', 'Text', 'Cancel'];

function onPhonePress(number: string, titles: string[]) {
  const [call, text, cancel] = titles.length ? titles : OPTIONS;
  const digits = number.replace(/[^\d+]/g, '');
  showAlert(
    number,
    undefined,
    [
      {text: call, onPress: () => void openLink(`tel:${digits}`)},
      {text, onPress: () => void openLink(`sms:${digits}`)},
      {text: cancel, style: 'cancel'},
    ],
    {cancelable: true},
  );
}

/** The text of a message that the user sent to the assistant. */
export const UserMessageText = memo(
  function UserMessageText({
    currentMessage,
    position = 'left',
    optionTitles = OPTIONS,
    parsePatterns,
    linkStyle,
  }: UserMessageTextProps) {
    const link = useMemo(
      (): TextStyle => ({
        color: position === 'right' ? colors.color_202124 : 'black',
        textDecorationLine: 'underline',
        ...linkStyle?.[position],
      }),
      [position, linkStyle],
    );
    const looks = useMemo(() => ({link}), [link]);
    const patterns = useMemo(
      (): ParseShape[] => [
        ...(parsePatterns?.(link) ?? []),
        {pattern: PHONE, style: link, onPress: number => onPhonePress(number, optionTitles)},
        {pattern: EMAIL, style: link, onPress: address => void openLink(`mailto:${address}`)},
      ],
      [link, parsePatterns, optionTitles],
    );
    const text = userText(currentMessage);
    return text ? (
      <View style={styles.box}>
        <MarkdownText text={text} style={styles.text} isInline hasLinks looks={looks} patterns={patterns} />
      </View>
    ) : null;
  },
  ({currentMessage: old}, {currentMessage: next}) => !old || !next || old.message === next.message,
);

const styles = StyleSheet.create({
  box: {paddingHorizontal: 20, paddingVertical: 5},
  text: {fontSize: 15, color: colors.color_202124},
});
