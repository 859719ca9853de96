import {cpuTime} from '../../../test/cpuTime';
import {isEmail, isWebAddress} from './addresses';

test.each([
  ['https://meet.example.com/abc-def', true],
  ['HTTP://10.0.0.1:8080/a?b=c#d', true],
  ['example.com/room', true],
  ['two words.com', false],
  ['ftp://example.com', false],
  ['me@example.com', false],
  ['-a.example.com', false],
  ['example.c', false],
  ['example', false],
])('%s is a URL: %s', (text, expected) => expect(isWebAddress(text)).toBe(expected));

test.each([
  [' mira.lindholm@ex-ample.co.in ', true],
  ['mira@example.info', true],
  ["Mira.O'Neil+work-1@example.online", true],
  ['mira@10.0.0.1', false],
  ['mira@example.c', false],
  ['mira l@example.com', false],
  ['mira@example.com,', false],
  ['mira@a@example.com', false],
  ['mira..l@example.com', false],
  ['mira@example', false],
])('%s is an e-mail address: %s', (text, expected) => expect(isEmail(text)).toBe(expected));

test('a long text that almost matches is rejected quickly', () => {
  const long = 'aa.'.repeat(20_000);
  const spent = cpuTime(() =>
    expect([
      isWebAddress(`${long}!`),
      isWebAddress(`a.com/${long}!`),
      isEmail(`${long}!`),
      isEmail(`a@${long}!`),
    ]).toEqual([false, false, false, false]),
  );
  expect(spent).toBeLessThan(1000);
});
