import {StyleSheet, View} from 'react-native';
import {textOf, type Fields} from '@/lib/fromOthers';
import {ChoiceText} from '../templates/ChoiceText';
import {STYLE_CONSTANTS} from '../templates/templateConstants';
import type {TemplateProps} from '../templates/templateProps';

interface Props extends TemplateProps {
  parsedTextPayload?: Fields;
}

/** A text with choices. They react to taps in older answers, too. */
export function ParsedTextTemplateView({parsedTextPayload, template_type, onListItemClick}: Props) {
  const text = textOf(parsedTextPayload?.text);
  if (!text) return null;
  return (
    <View style={styles.box}>
      <ChoiceText
        text={text}
        style={styles.text}
        onChoose={choice => onListItemClick?.(template_type, choice)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    padding: 10,
    backgroundColor: 'white',
    borderWidth: 0.3,
    borderColor: '#00485260',
    borderRadius: 8,
  },
  text: {fontSize: 16, color: STYLE_CONSTANTS.TEXT_COLOR},
});
