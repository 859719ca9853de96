import {render, screen} from '@testing-library/react-native';
import {Text} from '@/components/Text';
import {t} from '.';

test.each<[string, Record<string, unknown> | undefined, string]>([
  ['ERRORS.OFFLINE', undefined, 'You are offline!'],
  ['login.message-chat-footer.photos', undefined, 'Documents'],
  ['viewMoreText', {number: 2}, 'View 2 more accounts'],
  ['signUpBottomText', {email: "o'neil@a.co"}, "You are signing up with o'neil@a.co. Wrong account? "],
  ['4 hours', undefined, '4 hours'],
  ['Select date', undefined, 'Select date'],
  ['Note: this ends today. Go on?', undefined, 'Note: this ends today. Go on?'],
  ['login', undefined, 'login'],
])('the key "%s" gives its text', (key, values, text) => {
  expect(t(key, values)).toBe(text);
});

test('only texts with `translate` are translated', () => {
  render(
    <>
      <Text translate>ERRORS.OFFLINE</Text>
      <Text>cancel</Text>
    </>,
  );
  screen.getByText('You are offline!');
  screen.getByText('cancel');
});
