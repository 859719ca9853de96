import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {normalize} from '@/lib/normalize';
import {STYLE_CONSTANTS} from './templateConstants';
import type {TemplateProps} from './templateProps';
import {Touch} from './Touch';

const ANSWERS = [
  {buttonTitle: 'Yes', backgroundColor: '#406DF2'},
  {buttonTitle: 'No', backgroundColor: '#A9A9A9'},
];

interface Props extends TemplateProps {
  /** The user's question, if it is the message right before this answer. */
  question?: string;
}

/** Offers to open the universal search. This replaces the results of the bot's own search. */
export function SearchResultsTemplateView({question, template_type, onListItemClick}: Props) {
  const [isShowButtons, setShowButtons] = useState(true);
  const answer = (buttonTitle: string) => {
    setShowButtons(false);
    onListItemClick?.(template_type, {buttonTitle, question});
  };
  return (
    <View style={styles.box}>
      <Text style={styles.text}>
        I am unable to recognize any action. However, I can take you to Universal Search. Do you want to go to
        the Search page?
      </Text>
      {isShowButtons && (
        <View style={styles.row}>
          {ANSWERS.map(({buttonTitle, backgroundColor}) => (
            <Touch
              key={buttonTitle}
              hitSlop={5}
              onPress={() => answer(buttonTitle)}
              style={[styles.button, {backgroundColor}]}
            >
              <Text style={styles.title}>{buttonTitle}</Text>
            </Touch>
          ))}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {gap: 12, padding: 10},
  text: {fontSize: STYLE_CONSTANTS.TEXT_SIZE, color: STYLE_CONSTANTS.TEXT_COLOR},
  row: {flexDirection: 'row', gap: 12},
  button: {
    width: normalize(100),
    height: normalize(35),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
  },
  title: {fontSize: normalize(15), color: 'white'},
});
