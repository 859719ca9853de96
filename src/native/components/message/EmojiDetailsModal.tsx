import {Component, createRef} from 'react';
import {BottomUpModalShare} from '@/components/BottomUpModalShare';
import type {Messages} from '@/database';
import {emptyArray} from '@/lib/empty';
import {ReactionDetails, readReactions, type GivenReaction} from './ReactionDetails';

interface State {
  reactions: readonly GivenReaction[];
  focusedIndex: number;
}

/**
 * The sheet that shows who reacted to a message. It is mounted once, and opened with `emojiDetailsModalRef`.
 */
export class EmojiDetailsModal extends Component<object, State> {
  state: State = {reactions: emptyArray, focusedIndex: 0};
  private sheet = createRef<BottomUpModalShare>();

  open = async (message: Messages) => {
    this.setState({reactions: await readReactions(message), focusedIndex: 0});
    this.sheet.current?.open();
  };
  close = () => this.sheet.current?.close();
  private focus = (focusedIndex: number) => this.setState({focusedIndex});

  render() {
    return (
      <BottomUpModalShare ref={this.sheet} height={340} expandable>
        <ReactionDetails {...this.state} onFocus={this.focus} />
      </BottomUpModalShare>
    );
  }
}

export const emojiDetailsModalRef = createRef<EmojiDetailsModal>();
