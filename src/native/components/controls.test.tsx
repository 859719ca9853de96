import {fireEvent, render, screen} from '@testing-library/react-native';
import {BadgeCountView} from './BadgeCountView';
import {EmptyStateView} from './EmptyStateView';
import {TextField} from './TextField';
import {ZolvaCheckBox} from './ZolvaCheckBox';
import {LabeledToggleRow} from './ZolvaToggleSwitch';

test.each([
  [{badgeCount: 0, isShowDot: true}, null],
  [{}, null],
  [{badgeCount: 150}, '150'],
  [{badgeCount: 100, isCountLimit: true}, '99+'],
  [{badgeCount: 9, isCountLimit: true, maxCount: 9}, '9'],
  [{badgeCount: 10, isCountLimit: true, maxCount: 9}, '9+'],
  [{badgeCount: 100, isCountLimit: true, maxCount: 0}, '99+'],
])('the badge with %j shows %s', (props, text) => {
  render(<BadgeCountView {...props} />);
  if (text === null) expect(screen.toJSON()).toBeNull();
  else expect(screen.getByText(text)).toBeTruthy();
});

test('a checkbox changes its own state, a switch waits for its prop to change', () => {
  const onChange = jest.fn();
  render(<ZolvaCheckBox isChecked onValueChange={onChange} />);
  screen.rerender(<ZolvaCheckBox isChecked={false} onValueChange={onChange} />);
  expect(screen.getByRole('checkbox')).toBeChecked();
  fireEvent.press(screen.getByRole('checkbox'));
  expect(screen.getByRole('checkbox')).not.toBeChecked();

  render(<LabeledToggleRow label="Do not disturb" onChange={onChange} />);
  fireEvent.press(screen.getByRole('switch', {name: 'Do not disturb'}));
  expect(screen.getByRole('switch')).not.toBeChecked();
  expect(onChange.mock.calls).toEqual([[false], [true]]);
});

test('an empty list shows its default text, or the given one', () => {
  render(<EmptyStateView name="unread" />);
  expect(screen.getByText('You have no unread messages')).toBeTruthy();
  screen.rerender(<EmptyStateView name="unread" text="All read" />);
  expect(screen.getByText('All read')).toBeTruthy();
});

test('the keyboard corrects words in a text, but not in a name', () => {
  render(
    <>
      <TextField placeholder="Title" />
      <TextField placeholder="Location" kind="name" />
    </>,
  );
  const isCorrected = (field: string) => screen.getByPlaceholderText(field).props.autoCorrect !== false;
  expect(['Title', 'Location'].map(isCorrected)).toEqual([true, false]);
});
