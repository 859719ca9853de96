import {useImperativeHandle, useRef, useState, type Ref} from 'react';
import {StyleSheet, View} from 'react-native';
import {useDispatch, useSelector} from 'react-redux';
import {PeopleSheet, type SheetHandle} from '@/components/people/PeopleSheet';
import type {Person} from '@/components/people/person';
import {useTicked} from '@/components/people/useTicked';
import {Buttons} from '@/components/ZolvaButton';
import {isEmail} from '@/lib/addresses';
import {emptyArray} from '@/lib/empty';
import {meetingActions} from '@/store/actions/meetings';
import type {RootState} from '@/store/rootReducer';
import type {Guest} from './meetingForm';

export interface GuestPicker {
  openModal(guests: readonly Guest[]): void;
}

interface Props {
  ref: Ref<GuestPicker>;
  /** Everyone chosen, and an address typed for somebody whom the search doesn't find. */
  setGuests: (chosen: readonly (Guest | Person)[], address?: string) => void;
}

/** Chooses whom to invite. */
export function AddGuestsModal({ref, setGuests}: Props) {
  const dispatch = useDispatch();
  const found: readonly Person[] = useSelector(
    ({meetingsReducer}: RootState) => meetingsReducer.contactList ?? emptyArray,
  );
  const sheet = useRef<SheetHandle>(null);
  const [text, setText] = useState('');
  const {ticked, setTicked, isTicked, toggle} = useTicked<Guest | Person>();
  useImperativeHandle(ref, () => ({
    openModal(guests) {
      setText('');
      setTicked(guests);
      sheet.current?.open();
    },
  }));
  const search = (next: string) => {
    setText(next);
    dispatch(meetingActions.getAttendeeContact(next));
  };
  const done = () => {
    setGuests(ticked, isEmail(text) ? text.trim() : undefined);
    sheet.current?.close();
  };
  const canAdd = ticked.length > 0 || isEmail(text);
  return (
    <PeopleSheet
      ref={sheet}
      title="Add Guests"
      placeholder="Type and enter a name to add"
      people={text ? found : emptyArray}
      searchText={text}
      onSearch={search}
      isChosen={isTicked}
      onPress={toggle}
      hasBoxes
      onDone={done}
    >
      <View style={[styles.button, !canAdd && styles.faint]} pointerEvents={canAdd ? 'auto' : 'none'}>
        <Buttons.Primary text="Add Guests" onPress={done} />
      </View>
    </PeopleSheet>
  );
}

const styles = StyleSheet.create({
  button: {paddingHorizontal: 16, paddingVertical: 8},
  faint: {opacity: 0.5},
});
