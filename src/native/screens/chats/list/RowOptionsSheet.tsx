import {Component, createRef} from 'react';
import {ActionOptionItem} from '@/components/ActionOptionItem';
import {BottomUpModal} from '@/components/BottomUpModal';
import type {Boards} from '@/database';
import {rowOptions, type RowOptionId} from './rowOptions';
import type {ThreadRow} from './threadRow';
import type {Thread} from './watchThreads';

interface Props {
  /** The current rows of the list, so that an open menu shows changes to its row. */
  threads?: readonly Thread[];
  onChoose: (id: RowOptionId, board: Boards, row: ThreadRow) => void;
}

interface State {
  thread?: Thread;
}

/** A menu with the options of a chat or room, for users who can't swipe its row. */
export class RowOptionsSheet extends Component<Props, State> {
  state: State = {};
  private sheet = createRef<BottomUpModal>();
  private chosen?: RowOptionId;

  open = (thread: Thread) => {
    this.chosen = undefined;
    this.setState({thread});
    this.sheet.current?.open();
  };
  private choose = (id?: string) => {
    this.chosen = id as RowOptionId;
    this.sheet.current?.close();
  };
  /** The row of the open menu with its current values. They may have changed since the menu was opened. */
  private get thread(): Thread | undefined {
    const {thread} = this.state;
    return this.props.threads?.find(({board}) => board === thread?.board) ?? thread;
  }
  /** Runs the chosen option after the menu has closed, because the option may open another sheet. */
  private act = () => {
    const {chosen, thread} = this;
    if (chosen && thread) this.props.onChoose(chosen, thread.board, thread.row);
    this.chosen = undefined;
  };

  render() {
    const {row} = this.thread ?? {};
    return (
      <BottomUpModal ref={this.sheet} onHidden={this.act}>
        <ActionOptionItem itemType="header" title={row?.title} />
        {(row ? rowOptions(row) : []).map(option => (
          <ActionOptionItem
            key={option.id}
            {...option}
            isStarred={row?.isStarred}
            muteOn={row?.isMuted}
            isUnread
            optionSelected={this.choose}
          />
        ))}
      </BottomUpModal>
    );
  }
}
