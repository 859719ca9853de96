import {Fragment} from 'react';
import type {StyleProp, TextStyle} from 'react-native';
import {Text} from '@/components/Text';

interface Props {
  text?: string | null;
  searchWord: string;
  style?: StyleProp<TextStyle>;
  highlightStyle: StyleProp<TextStyle>;
}

/** A line of text with the search word highlighted. In each word, only the first match is highlighted. */
export function SearchHighlightText({text, searchWord, style, highlightStyle}: Props) {
  const wanted = searchWord.toUpperCase();
  const words = (text || '').split(' ').map((word, at) => {
    const start = wanted ? word.toUpperCase().indexOf(wanted) : -1;
    if (start < 0) return <Fragment key={at}>{`${word} `}</Fragment>;
    const end = start + searchWord.length;
    return (
      <Fragment key={at}>
        {word.slice(0, start)}
        <Text style={[style, highlightStyle]}>{word.slice(start, end)}</Text>
        {`${word.slice(end)} `}
      </Fragment>
    );
  });
  return (
    <Text numberOfLines={1} style={style}>
      {words}
    </Text>
  );
}
