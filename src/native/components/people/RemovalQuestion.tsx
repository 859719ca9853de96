import {Component, createRef} from 'react';
import {t} from '@/i18n';
import {inSentence, personName, type NamedPerson} from '@/lib/names';
import {ConfirmSheet} from '../ConfirmSheet';

/** Asks for confirmation before a member is removed from a group, room or workspace. */
export class RemovalQuestion extends Component<object, {person?: NamedPerson}> {
  state: {person?: NamedPerson} = {};
  private sheet = createRef<ConfirmSheet>();

  ask = (person: NamedPerson, onConfirm: () => void) => {
    this.setState({person});
    this.sheet.current?.openModal(onConfirm);
  };

  render() {
    const name = inSentence(personName(this.state.person));
    return <ConfirmSheet ref={this.sheet} question={t('removal_question', {name})} action="Remove" />;
  }
}
