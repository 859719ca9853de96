import {Component, createRef} from 'react';
import {OptionsSheet} from '@/components/OptionsSheet';

const YES = 1;

/** Asks before somebody is taken out of a room, or the room is left or deleted. */
export class AreYouSure extends Component<object, {answer: string}> {
  state = {answer: ''};
  private sheet = createRef<OptionsSheet>();

  ask = (answer: string, act: () => void) => {
    this.setState({answer});
    this.sheet.current?.openModal(undefined, ({key}) => key === YES && act());
  };

  render() {
    return (
      <OptionsSheet
        ref={this.sheet}
        title="Are you sure?"
        delteOptionsArray={[
          {name: this.state.answer, key: YES},
          {name: 'Cancel', key: 2},
        ]}
      />
    );
  }
}
