import {Component, createRef} from 'react';
import {t} from '@/i18n';
import {inSentence, personName, type NamedPerson} from '@/lib/names';
import {ConfirmSheet} from '../ConfirmSheet';

/** Asks for confirmation before a member is removed from a group, room or workspace. */
export class RemovalQuestion extends Component {
  private sheet = createRef<ConfirmSheet>();

  ask = (person: NamedPerson, onConfirm: () => void) => {
    const name = inSentence(personName(person));
    this.sheet.current?.ask(t('removal_question', {name}), 'Remove', onConfirm);
  };

  render() {
    return <ConfirmSheet ref={this.sheet} />;
  }
}
