import {Component, createRef} from 'react';
import {ConfirmSheet} from '@/components/ConfirmSheet';

/** Asks for confirmation before the user leaves or deletes a room. */
export class AreYouSure extends Component<object, {answer: string}> {
  state = {answer: ''};
  private sheet = createRef<ConfirmSheet>();

  ask = (answer: string, act: () => void) => {
    this.setState({answer});
    this.sheet.current?.openModal(act);
  };

  render() {
    return <ConfirmSheet ref={this.sheet} question="Are you sure?" action={this.state.answer} />;
  }
}
