import {Component} from 'react';
import {StyleSheet, View} from 'react-native';
import {ChoiceText} from './ChoiceText';
import {textOf, type Fields} from '@/lib/fromOthers';
import {MarkdownText} from './MarkdownText';
import {cleanText} from './quickReplies';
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

  isViewDisable = () => isViewDisable(this.props);

  // The answer may have become an older one since it was drawn.
  private choose(choice: Fields) {
    const {template_type, onListItemClick} = this.props;
    if (!this.isViewDisable()) onListItemClick?.(template_type, choice);
  }

  renderParsedText = (text: string) => (
    <ChoiceText text={text} style={styles.plain} onChoose={choice => this.choose(choice)} />
  );

  render() {
    const text = textOf(this.props.text);
    if (!text) return null;
    const isDisabled = this.isViewDisable();
    return (
      <View style={[styles.box, isDisabled && styles.untouchable]}>
        {this.props.template_type === TemplateType.QUICK_REPLIES ? (
          this.renderParsedText(text)
        ) : (
          <MarkdownText text={cleanText(text)} style={styles.text} hasLinks={!isDisabled} />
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
  untouchable: {pointerEvents: 'none'},
  text: {...inherited, color: STYLE_CONSTANTS.TEXT_COLOR},
  plain: {...inherited, color: 'black'},
});
