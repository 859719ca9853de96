import {memo} from 'react';
import type {TextStyle} from 'react-native';
import {Text} from '@/components/Text';

interface Props {
  text: string;
  /**
   * The text to highlight. Upper and lower case count as the same. Only the first occurrence is highlighted.
   */
  word: string;
  style: TextStyle;
  matchStyle: TextStyle;
}

/** A one-line title with the searched text highlighted. */
export const HighlightedText = memo(function HighlightedText({text, word, style, matchStyle}: Props) {
  const start = text.toUpperCase().indexOf(word.toUpperCase());
  const end = start + word.length;
  return (
    <Text numberOfLines={1} style={style}>
      {start < 0 || !word ? (
        text || '\u00a0'
      ) : (
        <>
          {text.slice(0, start)}
          <Text style={[style, matchStyle]}>{text.slice(start, end)}</Text>
          {`${text.slice(end)} `}
        </>
      )}
    </Text>
  );
});
