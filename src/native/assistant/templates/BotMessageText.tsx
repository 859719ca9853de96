import {Component} from 'react';
import {StyleSheet, View} from 'react-native';
import {ChoiceText} from './ChoiceText';
import {textOf, type Fields} from '@/lib/fromOthers';
import {MarkdownText} from './MarkdownText';
import {tidyText} from './quickReplies';
import {BOT_BORDER_STYLE, STYLE_CONSTANTS, TemplateType} from './templateConstants';
import {isViewDisable, type TemplateProps} from './templateProps';

interface Props extends TemplateProps {
  text?: unknown;
  /** Another message in it draws the text anew. */
  currentMessage?: {message?: unknown} | null;
}

/** One text of the assistant in its box, with the choices that it offers. */
export class BotMessageText extends Component<Props> {
  static defaultProps = {currentMessage: {text: ''}};

  shouldComponentUpdate({currentMessage: next}: Props) {
    const {currentMessage} = this.props;
    return !!currentMessage && !!next && currentMessage.message !== next.message;
  }

  // The answer may have become an older one since it was drawn.
  private choose(choice: Fields) {
    const {template_type, onListItemClick} = this.props;
    if (!isViewDisable(this.props)) onListItemClick?.(template_type, choice);
  }

  renderParsedText = (text: string) => (
    <ChoiceText text={text} style={styles.plain} onChoose={choice => this.choose(choice)} />
  );

  render() {
    const text = textOf(this.props.text);
    if (!text) return null;
    return (
      <View style={styles.box}>
        {this.props.template_type === TemplateType.QUICK_REPLIES ? (
          this.renderParsedText(text)
        ) : (
          <MarkdownText text={tidyText(text)} style={styles.text} hasLinks />
        )}
      </View>
    );
  }
}

/** The text above a template. */
export const BotTextView = BotMessageText;

const inherited = {fontSize: STYLE_CONSTANTS.TEXT_SIZE};
const styles = StyleSheet.create({
  box: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: 12,
    paddingVertical: 10,
    borderWidth: STYLE_CONSTANTS.WIDTH,
    ...BOT_BORDER_STYLE,
    backgroundColor: '#EFF0F0',
  },
  text: {...inherited, color: STYLE_CONSTANTS.TEXT_COLOR},
  plain: {...inherited, color: 'black'},
});
