import {Pressable, type StyleProp, type TextStyle} from 'react-native';
import {accountStore, type Reaction} from '@/database';
import {Text} from '../Text';
import {MultiEmoji} from './ListOfEmoji';
import type {ReactionType} from './reactions';

/** In this order; the last list that holds the user decides. */
const WORDS: [ReactionType, word: string, color: string][] = [
  ['like', 'Like', '#0D6EFD'],
  ['unlike', 'Dislike', '#DD3646'],
  ['laugh', 'Happy', '#F5A623'],
  ['sad', 'Sad', '#F5A623'],
  ['shock', 'Suspicious', '#F5A623'],
  ['anger', 'Anger', '#E8711A'],
];

/** Stands in for the translator where texts are shown as they are. */
export const mockTranslation = {t: (text: string) => text};

interface Props {
  data?: Partial<Record<ReactionType, readonly Reaction[]>>;
  userId?: string;
  forPost?: boolean;
  textStyle?: StyleProp<TextStyle>;
  onPress?: (reaction: ReactionType) => void;
  onLongPress?: () => void;
}

/** The user's own reaction as a face and a word. */
export function ReactionWithText({
  data = {},
  userId = accountStore.getUserId(),
  forPost = false,
  textStyle = {fontSize: 14, lineHeight: 20, fontWeight: '500'},
  onPress,
  onLongPress,
}: Props) {
  const own = WORDS.findLast(([reaction]) => data[reaction]?.some(one => one.userId === userId));
  if (!own) return null;
  const [reaction, word, color] = own;
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={12}
      onPress={() => onPress?.(reaction)}
      onLongPress={onLongPress}
      style={{flexDirection: 'row', alignItems: 'center', gap: 5}}
    >
      {!forPost && <MultiEmoji data={{[`${reaction}Count`]: 1}} border={false} />}
      <Text translate style={[textStyle, {color}]}>
        {word}
      </Text>
    </Pressable>
  );
}
