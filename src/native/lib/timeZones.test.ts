import {changeTimeZone} from '../../../test/timeZone';
import {clockIn, isSameZone, momentIn} from './timeZones';

test.each([
  ['Asia/Calcutta', 'Asia/Kolkata', true],
  ['Europe/Kiev', 'Europe/Kyiv', true],
  ['Europe/Berlin', 'Europe/Paris', false],
  ['Europe/Berlin', 'America/New_York', false],
  ['Nowhere/At_all', 'Europe/Berlin', false],
])('%s and %s are the same time zone: %s', (one, other, isSame) =>
  expect(isSameZone(one, other)).toBe(isSame),
);

test('times are converted between time zones, even when the clocks have just changed', () => {
  changeTimeZone('America/New_York');
  const eightInParis = new Date(2026, 11, 27, 20);
  expect(momentIn('Europe/Paris', eightInParis).toISOString()).toBe('2026-12-27T19:00:00.000Z');
  expect(clockIn('Europe/Paris', Date.UTC(2026, 11, 27, 19))).toEqual(eightInParis);
  for (const [clock, moment] of [
    [new Date(2026, 2, 29, 4), '2026-03-29T02:00:00.000Z'],
    [new Date(2026, 9, 25, 0, 30), '2026-10-24T22:30:00.000Z'],
    [new Date(2026, 9, 25, 12), '2026-10-25T11:00:00.000Z'],
  ] as const) {
    expect(momentIn('Europe/Paris', clock).toISOString()).toBe(moment);
  }
  const secondHalfPastOne = new Date('2026-11-01T06:30:00.000Z');
  expect(momentIn('America/New_York', clockIn('America/New_York', secondHalfPastOne))).toEqual(
    secondHalfPastOne,
  );
});
