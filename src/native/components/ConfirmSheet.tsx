import {Component, createRef} from 'react';
import {OptionsSheet} from './OptionsSheet';

interface Texts {
  question: string;
  /** The text of the button that confirms. */
  action: string;
}

const CONFIRMED = 1;

/** Asks the user to confirm an action such as a deletion. Without props, the texts come from `ask`. */
export class ConfirmSheet extends Component<Partial<Texts>, Texts> {
  state: Texts = {question: '', action: ''};
  private sheet = createRef<OptionsSheet>();

  openModal = (onConfirm: () => void) =>
    this.sheet.current?.openModal(undefined, ({key}) => {
      if (key === CONFIRMED) onConfirm();
    });
  ask = (question: string, action: string, onConfirm: () => void) => {
    this.setState({question, action});
    this.openModal(onConfirm);
  };

  render() {
    const {question, action} = {...this.state, ...this.props};
    const options = [
      {name: action, key: CONFIRMED},
      {name: 'Cancel', key: 2},
    ];
    return <OptionsSheet ref={this.sheet} title={question} delteOptionsArray={options} />;
  }
}
