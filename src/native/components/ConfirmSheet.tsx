import {Component, createRef} from 'react';
import {OptionsSheet} from './OptionsSheet';

const CONFIRMED = 1;

/** Asks the user to confirm an action such as a deletion. */
export class ConfirmSheet extends Component<object, {question: string; action: string}> {
  state = {question: '', action: ''};
  private sheet = createRef<OptionsSheet>();

  /** `action` is the text of the button that confirms. */
  ask = (question: string, action: string, onConfirm: () => void) => {
    this.setState({question, action});
    this.sheet.current?.openModal(undefined, ({key}) => {
      if (key === CONFIRMED) onConfirm();
    });
  };

  render() {
    const {question, action} = this.state;
    const options = [
      {name: action, key: CONFIRMED},
      {name: 'Cancel', key: 2},
    ];
    return <OptionsSheet ref={this.sheet} title={question} delteOptionsArray={options} />;
  }
}
