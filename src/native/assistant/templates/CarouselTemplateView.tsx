import {Image} from 'expo-image';
import {useRef, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {Pager} from '@/components/Pager';
import {Text} from '@/components/Text';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {RuledButton} from './ButtonsTemplateView';
import {MarkdownText} from './MarkdownText';
import {frames} from './templateParts';
import {STYLE_CONSTANTS} from './templateConstants';
import type {TemplateProps} from './templateProps';
import {Touch} from './Touch';

const CARD_HEIGHT = 435;
const BUTTON_HEIGHT = 40;

const buttonsOf = (card: Fields) => objectsOf<Fields>(card.buttons) ?? [];

function Card({card, onButton}: {card: Fields; onButton: (button: Fields) => void}) {
  const picture = textOf(card.image_url);
  return (
    <View style={[frames.thin, styles.card]}>
      <Image source={picture || null} contentFit="fill" style={styles.picture} />
      <View style={styles.lines}>
        <MarkdownText text={textOf(card.title) ?? ''} numberOfLines={1} style={styles.text} />
        <MarkdownText text={textOf(card.subtitle) ?? ''} numberOfLines={7} style={styles.text} />
        <Text numberOfLines={1} style={styles.text}>
          {picture}
        </Text>
      </View>
      {buttonsOf(card).map((button, index) => (
        <RuledButton key={index} button={button} onPress={() => onButton(button)} />
      ))}
    </View>
  );
}

interface Props extends TemplateProps {
  corosalPayload?: Fields;
}

/** Cards that the user swipes through. */
export function CarouselTemplateView({corosalPayload, template_type, onListItemClick}: Props) {
  const pager = useRef<Pager>(null);
  const [currentPos, setCurrentPos] = useState(0);
  const cards = objectsOf<Fields>(corosalPayload?.elements) ?? [];
  if (!cards.length) return null;
  const mostButtons = Math.max(...cards.map(card => buttonsOf(card).length));
  return (
    <View style={styles.template}>
      <View style={{height: CARD_HEIGHT + BUTTON_HEIGHT * mostButtons}}>
        <Pager
          ref={pager}
          keys={cards.map((_, index) => String(index))}
          onPageSelected={setCurrentPos}
          renderPage={index => (
            <Card card={cards[index]} onButton={button => onListItemClick?.(template_type, button)} />
          )}
        />
      </View>
      <View style={styles.indicators}>
        {cards.map((_, index) => (
          <Touch
            key={index}
            hitSlop={{top: 10, bottom: 10}}
            aria-selected={index === currentPos}
            onPress={() => pager.current?.setPage(index)}
            style={styles.place}
          >
            <View style={[styles.indicator, index === currentPos && styles.current]}>
              <Text style={styles.number}>{index + 1}</Text>
            </View>
          </Touch>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  template: {backgroundColor: 'white'},
  card: {width: '100%', height: '100%'},
  picture: {height: 200},
  lines: {flex: 1, gap: 6, padding: 10, overflow: 'hidden'},
  text: {fontSize: STYLE_CONSTANTS.TEXT_SIZE, fontWeight: '400', color: STYLE_CONSTANTS.TEXT_COLOR},
  indicators: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end'},
  place: {minWidth: 32, minHeight: 32, alignItems: 'center', justifyContent: 'center'},
  indicator: {
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'white',
  },
  current: {backgroundColor: 'yellow', borderWidth: 1, borderColor: 'blue'},
  number: {fontSize: 12},
});
