import {Component, createRef} from 'react';
import {OptionsSheet} from '@/components/OptionsSheet';

const YES = 1;

/**
 * Asks for confirmation before a member is removed from a room, or before the user leaves or deletes a room.
 */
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
