import {Component, createRef} from 'react';
import {OptionsSheet, type SheetOption} from '../OptionsSheet';

const OPTIONS: SheetOption[] = [
  {name: 'Yes, Leave Chat', key: 1},
  {name: 'Cancel', key: 2},
];

/** Asks whether to leave a group chat. */
export class LeaveChatModal extends Component {
  private sheet = createRef<OptionsSheet>();

  openModal = (onConfirm: () => void) =>
    this.sheet.current?.openModal(undefined, ({name}) => {
      if (name !== 'Cancel') onConfirm();
    });
  closeModal = () => this.sheet.current?.closeModal();
  setVisibility = (isVisible: boolean) => this.sheet.current?.setVisibility(isVisible);

  render() {
    return (
      <OptionsSheet
        ref={this.sheet}
        title="Are you sure you want to leave chat?"
        delteOptionsArray={OPTIONS}
      />
    );
  }
}
