import {StyleSheet, type StyleProp, type TextStyle} from 'react-native';
import {Text} from '@/components/Text';
import type {Fields} from '@/lib/fromOthers';
import {quickReplyRuns} from './quickReplies';

interface Props {
  /** The text with its choices. Each choice is a JSON record between two "%%" marks. */
  text: string;
  style: StyleProp<TextStyle>;
  onChoose: (choice: Fields) => void;
}

/** A text in which some words are choices that the user can tap. */
export const ChoiceText = ({text, style, onChoose}: Props) => (
  <Text style={style}>
    {quickReplyRuns(text).map(({text: shown, choice}, index) =>
      choice ? (
        <Text key={index} role="link" style={[style, styles.choice]} onPress={() => onChoose(choice)}>
          {shown}
        </Text>
      ) : (
        <Text key={index} style={style}>
          {shown}
        </Text>
      ),
    )}
  </Text>
);

const styles = StyleSheet.create({choice: {color: 'blue', textDecorationLine: 'underline'}});
