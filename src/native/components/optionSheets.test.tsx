import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {createRef} from 'react';
import {View} from 'react-native';
import {ActionOptionItem} from './ActionOptionItem';
import {ConfirmationModal, confirmationModalRef, ZolvaConfirm} from './ConfirmationModal';
import {Input} from './Input';
import {OptionsSheet} from './OptionsSheet';
import {askWhichVersion} from './useFormDraft';
import {useSavedText} from './useSavedText';

const press = (text: string) => fireEvent.press(screen.getByText(text));

test('a tapped option is reported to the latest caller, then the sheet closes', () => {
  const sheet = createRef<OptionsSheet>();
  const options = ['Delete for everyone', 'Delete for me', 'Cancel'].map((name, key) => ({name, key}));
  render(<OptionsSheet ref={sheet} title="Sure?" delteOptionsArray={options} />);
  const [first, second] = [jest.fn(), jest.fn()];
  act(() => sheet.current?.openModal(undefined, first));
  act(() => sheet.current?.openModal(undefined, second));
  press('Delete for me');
  expect(first).not.toHaveBeenCalled();
  expect(second).toHaveBeenCalledWith(options[1]);
  expect(screen.queryByText('Sure?')).toBeNull();

  act(() => sheet.current?.openModal());
  press('Cancel');
  expect(second).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('Sure?')).toBeNull();
});

test.each([
  [{id: 'starConversation', title: 'Other', isStarred: true}, 'Unstar'],
  [{id: 'starConversation'}, 'Star'],
  [{id: 'mute', muteOn: true}, 'Unmute'],
  [{id: 'mute'}, 'Mute'],
  [{id: 'markAsUnread', isUnread: true}, 'Mark As Read'],
  [{id: 'markAsUnread'}, 'Mark As Unread'],
  [{id: 'files', title: 'View files', iconName: 'Files'}, 'View files'],
  [{id: 'text', title: '8 hours', itemType: 'titleOnly'}, '8 hours'],
])('the row %j shows "%s" and reports its id', (props, text) => {
  const selected = jest.fn();
  render(<ActionOptionItem {...props} optionSelected={selected} />);
  press(text);
  expect(selected).toHaveBeenCalledWith(props.id);
});

test('a row with an icon but an empty title is hidden', () => {
  expect(render(<ActionOptionItem id="leave" title="" iconName="Exit" />).toJSON()).toBeNull();
});

test('a new question replaces an open one, and only its caller gets the answer', () => {
  render(<ConfirmationModal ref={confirmationModalRef} />);
  const [first, second] = [jest.fn(), jest.fn()];
  act(() => ZolvaConfirm.confirm({headerText: 'Leave?', onOptionClick: first}));
  act(() => ZolvaConfirm.confirm({onOptionClick: second}));
  screen.getByText('Are you Sure? Do you really want to delete?');
  press('Cancel');
  expect(first).not.toHaveBeenCalled();
  expect(second.mock.calls).toEqual([[expect.objectContaining({id: 'cancel'})]]);
  expect(screen.queryByText('Cancel')).toBeNull();
});

test('if somebody else has changed two texts, the user is asked about one after the other', () => {
  render(<ConfirmationModal ref={confirmationModalRef} />);
  const winners = jest.fn();
  act(() => {
    for (const label of ['Name', 'Description']) {
      askWhichVersion('', [{label, text: version => version}], 'a', 'b', winner => winners(label, winner));
    }
  });
  screen.getByText('Name');
  press('Save mine');
  screen.getByText('Description');
  press('Take theirs');
  expect(winners.mock.calls).toEqual([
    ['Name', 'mine'],
    ['Description', 'theirs'],
  ]);
  expect(screen.queryByText('Take theirs')).toBeNull();
});

test('a conflict opens one dialog, even if the text loses focus and its screen closes', () => {
  const save = jest.fn();
  const Name = ({stored}: {stored: string}) => (
    <Input {...useSavedText('Name', stored, save)} accessibilityLabel="Name" />
  );
  const app = (stored?: string) => (
    <View>
      {stored && <Name stored={stored} />}
      <ConfirmationModal ref={confirmationModalRef} />
    </View>
  );
  render(app('Old'));
  fireEvent.changeText(screen.getByLabelText('Name'), 'Mine');
  screen.rerender(app('Theirs'));
  fireEvent(screen.getByLabelText('Name'), 'blur');
  screen.rerender(app());
  press('Save mine');
  expect(save.mock.calls).toEqual([['Mine', expect.any(Function)]]);
  expect(screen.queryByText('Save mine')).toBeNull();
});
