import {isSameZone} from './timeZone';

jest.mock('@/platform/alert', () => ({showAlert: jest.fn()}));

test.each([
  ['Asia/Calcutta', 'Asia/Kolkata', true],
  ['Europe/Kiev', 'Europe/Kyiv', true],
  ['Europe/Berlin', 'Europe/Paris', false],
  ['Europe/Berlin', 'America/New_York', false],
  ['Nowhere/At_all', 'Europe/Berlin', false],
])('%s and %s are one time zone: %s', (one, other, isSame) => expect(isSameZone(one, other)).toBe(isSame));
