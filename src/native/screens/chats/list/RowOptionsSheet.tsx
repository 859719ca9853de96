import {Component, createRef} from 'react';
import {ActionOptionItem} from '@/components/ActionOptionItem';
import {BottomUpModal} from '@/components/BottomUpModal';
import type {Boards} from '@/database';
import {rowOptions, type RowOptionId} from './rowOptions';
import type {ThreadRow} from './threadRow';
import type {Thread} from './watchThreads';

interface Props {
  /** The rows as they are now. */
  threads?: readonly Thread[];
  onChoose: (id: RowOptionId, board: Boards, row: ThreadRow) => void;
}

interface State {
  thread?: Thread;
}

/** The options of one row, for those who can't swipe it. */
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
  /** The row may have changed since the menu was opened. */
  private get thread(): Thread | undefined {
    const {thread} = this.state;
    return this.props.threads?.find(({board}) => board === thread?.board) ?? thread;
  }
  /** Only now, since what is chosen may open a sheet of its own. */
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
