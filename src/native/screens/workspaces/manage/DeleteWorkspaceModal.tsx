import {Component, createRef} from 'react';
import {OptionsSheet, type SheetOption} from '@/components/OptionsSheet';

const OPTIONS: SheetOption[] = [
  {name: 'Yes, Delete Workspace', key: 1},
  {name: 'Cancel', key: 2},
];

export class DeleteWorkspaceModal extends Component {
  private sheet = createRef<OptionsSheet>();

  /** Opens the sheet. `onConfirm` is called only if the user confirms. */
  openModal = (onConfirm: () => void) =>
    this.sheet.current?.openModal(undefined, ({name}) => {
      if (name !== 'Cancel') onConfirm();
    });

  render() {
    return (
      <OptionsSheet
        ref={this.sheet}
        title="Are you sure? Do you really want to delete this workspace?"
        delteOptionsArray={OPTIONS}
      />
    );
  }
}
