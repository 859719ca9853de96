import {Component, createRef} from 'react';
import {ActionOptionItem} from '@/components/ActionOptionItem';
import {BottomUpModal} from '@/components/BottomUpModal';
import type {RowOption, RowOptionId} from './rowOptions';
import type {ThreadRow} from './threadRow';

interface Subject {
  row: ThreadRow;
  options: RowOption[];
  onChoose: (id: RowOptionId) => void;
}

/** The options of one row, for those who can't swipe it. */
export class RowMenu extends Component<object, {subject?: Subject}> {
  state: {subject?: Subject} = {};
  private sheet = createRef<BottomUpModal>();
  private chosen?: RowOptionId;

  open = (subject: Subject) => {
    this.chosen = undefined;
    this.setState({subject});
    this.sheet.current?.open();
  };
  private choose = (id?: string) => {
    this.chosen = id as RowOptionId;
    this.sheet.current?.close();
  };
  /** Only now, since what is chosen may open a sheet of its own. */
  private act = () => {
    if (this.chosen) this.state.subject?.onChoose(this.chosen);
    this.chosen = undefined;
  };

  render() {
    const {row, options = []} = this.state.subject ?? {};
    return (
      <BottomUpModal ref={this.sheet} onHidden={this.act}>
        <ActionOptionItem itemType="header" title={row?.title} />
        {options.map(option => (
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
