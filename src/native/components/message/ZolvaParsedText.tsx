import {memo, useContext} from 'react';
import type {StyleProp, TextStyle} from 'react-native';
import ParsedText, {type ParseShape} from 'react-native-parsed-text';
import {useTranslation} from 'react-i18next';
import {accountStore} from '@/database';
import {colors} from '@/lib/colors';
import {shownPart} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {EMAIL, PHONE, textPatterns, WEB_LINK} from '@/lib/textPatterns';
import {fontFamily} from '@/platform/fonts';
import {openLink} from '@/platform/links';
import {openWrittenLink} from './openWrittenLink';
import {WhenHeld} from './WhenHeld';

export {fontFamily};

export interface ParsedTextProps {
  children?: string;
  /** The text is a translation key. */
  translate?: boolean;
  /** None or 0: every line. */
  numberOfLines?: number;
  style?: StyleProp<TextStyle>;
  /** Mentions are bold. */
  atMentionStyle?: boolean;
  /** Links without the parts that say nothing. */
  hasShortLinks?: boolean;
  // Mentions are found in the text itself; these are accepted and not needed.
  mentions?: unknown;
  contactData?: unknown;
  everyoneMentioned?: unknown;
  isDR?: boolean;
}

const BASE: TextStyle = {
  fontFamily,
  fontSize: normalize(14),
  fontStyle: 'normal',
  color: colors.color_202124,
};
const LINK: TextStyle = {fontFamily, fontSize: normalize(16), fontStyle: 'normal', color: colors.blue};
const OWN_MENTION: TextStyle = {color: '#ffffff', backgroundColor: colors.blue};

/** Each link is a text of its own: thousands would hold up a chat for seconds. */
const MOST_LINKS = 100;

const shortLink = (link: string) => link.replace(/^(https?:\/\/)?(www\.)?/i, '');

/** What a mention of the signed-in user looks like in a text. */
function ownMention(): RegExp | undefined {
  const {fN, lN} = accountStore.getUser() ?? {};
  const name = `${fN ?? ''}${lN ?? ''}`.replace(/\s/g, '');
  return name ? new RegExp(`@${name.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')}`, 'g') : undefined;
}

/** The text of a message or post: links, phone numbers and addresses react to taps, mentions stand out. */
function MessageText({
  children = '',
  translate = false,
  numberOfLines,
  style,
  atMentionStyle = false,
  hasShortLinks = false,
}: ParsedTextProps) {
  const {t} = useTranslation();
  const onLongPress = useContext(WhenHeld);
  const fontWeight = atMentionStyle ? 'bold' : 'normal';
  const own = ownMention();
  const link = (onPress: (text: string) => void) => ({style: LINK, onPress, onLongPress});
  const rules: ParseShape[] = [
    {pattern: WEB_LINK, ...link(openWrittenLink), ...(hasShortLinks && {renderText: shortLink})},
    {pattern: PHONE, ...link(number => void openLink(`tel:${number}`))},
    {pattern: EMAIL, ...link(address => void openLink(`mailto:${address}`))},
    ...(own ? [{pattern: own, style: [OWN_MENTION, {fontWeight}] as unknown as TextStyle}] : []),
    {
      pattern: textPatterns.mentions_pattern,
      style: [LINK, style, {color: colors.blue, fontWeight}] as unknown as TextStyle,
    },
  ];
  return (
    <ParsedText
      style={[BASE, style]}
      numberOfLines={numberOfLines || undefined}
      parse={rules.map(rule => ({...rule, nonExhaustiveModeMaxMatchCount: MOST_LINKS}))}
    >
      {shownPart(translate ? t(children) : children, numberOfLines)}
    </ParsedText>
  );
}

export const ZolvaParsedText = memo(MessageText);
