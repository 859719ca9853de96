import {render, screen} from '@testing-library/react-native';
import {Text} from '@/components/Text';
import {i18n, t} from '.';
import {translations} from './translations';

test.each<[string, Record<string, unknown> | undefined, string]>([
  ['ERRORS.OFFLINE', undefined, 'You are offline!'],
  ['login.message-chat-footer.photos', undefined, 'Documents'],
  ['viewMoreText', {number: 2}, 'View 2 more accounts'],
  ['signUpBottomText', {email: "o'neil@a.co"}, "You are signing up with o'neil@a.co. Wrong account? "],
  ['4 hours', undefined, '4 hours'],
  ['Select date', undefined, 'Select date'],
  ['Note: this ends today. Go on?', undefined, 'Note: this ends today. Go on?'],
  ['login', undefined, 'login'],
])('the text of "%s"', (key, values, text) => {
  expect(t(key, values)).toBe(text);
});

test('only a text marked so is translated', () => {
  render(
    <>
      <Text translate>ERRORS.OFFLINE</Text>
      <Text>cancel</Text>
    </>,
  );
  screen.getByText('You are offline!');
  screen.getByText('cancel');
});

type Table = {[key: string]: string | Table};
const textsOf = (table: Table, path = ''): [string, string][] =>
  Object.entries(table).flatMap(([key, text]) =>
    typeof text === 'string' ? [[path + key, text]] : textsOf(text, `${path}${key}.`),
  );
const slotsOf = (text: string) => (text.match(/\{\{\w+\}\}|<\/?\d\/?>/g) ?? []).sort();

test.each(['ar', 'jp'] as const)('the texts in "%s" are found, with places for the same values', code => {
  const translate = i18n.getFixedT(code);
  for (const [key, text] of textsOf(translations[code].translation)) {
    expect([key, translate(key, {skipInterpolation: true})]).toEqual([key, text]);
    expect([key, slotsOf(text)]).toEqual([key, slotsOf(t(key, {skipInterpolation: true}))]);
  }
});
