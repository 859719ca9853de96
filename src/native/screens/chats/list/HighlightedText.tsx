import {memo} from 'react';
import type {TextStyle} from 'react-native';
import {Text} from '@/components/Text';
import {matchIn} from '@/lib/textSearch';

interface Props {
  text: string;
  /** The searched text. Its first occurrence is highlighted, also if it differs in capital letters or accents. */
  word: string;
  style: TextStyle;
  matchStyle: TextStyle;
}

/** A one-line title with the searched text highlighted. */
export const HighlightedText = memo(function HighlightedText({text, word, style, matchStyle}: Props) {
  const match = matchIn(word, text);
  return (
    <Text numberOfLines={1} style={style}>
      {match ? (
        <>
          {text.slice(0, match[0])}
          <Text style={[style, matchStyle]}>{text.slice(...match)}</Text>
          {`${text.slice(match[1])} `}
        </>
      ) : (
        text || '\u00a0'
      )}
    </Text>
  );
});
