import {Component, createRef} from 'react';
import {OptionsSheet} from './OptionsSheet';

interface Props {
  question: string;
  /** The text of the button that confirms. */
  action: string;
}

const CONFIRMED = 1;

/** Asks the user to confirm an action such as a deletion. */
export class ConfirmSheet extends Component<Props> {
  private sheet = createRef<OptionsSheet>();

  openModal = (onConfirm: () => void) =>
    this.sheet.current?.openModal(undefined, ({key}) => {
      if (key === CONFIRMED) onConfirm();
    });

  render() {
    const {question, action} = this.props;
    const options = [
      {name: action, key: CONFIRMED},
      {name: 'Cancel', key: 2},
    ];
    return <OptionsSheet ref={this.sheet} title={question} delteOptionsArray={options} />;
  }
}
