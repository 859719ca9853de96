import {timeText} from '@/components/schedule/timeText';
import {CALENDAR_HOUR_HEIGHT, packEvents} from '@/screens/meetings/packEvents';
import {dueMoment} from '@/screens/tasks/dueTimes';
import {changeTimeZone} from '../../../test/timeZone';
import {clockHours, dayLabel, dayOf, endOf, plusDays, startOf, startsOn, touches} from './days';
import {isOn} from './meetings';
import {dueDayText} from './tasks';

const at = (text: string) => Date.parse(text);

test.each([
  // time zone, time, expected day, expected hours on the clock
  ['UTC', '2026-12-25T18:30Z', '2026-12-25', 18.5],
  ['Asia/Kolkata', '2026-12-25T18:30Z', '2026-12-26', 0],
  ['Asia/Kathmandu', '2026-12-25T18:30Z', '2026-12-26', 0.25],
  ['America/St_Johns', '2026-12-26T03:00Z', '2026-12-25', 23.5],
  ['Pacific/Kiritimati', '2026-12-25T10:00Z', '2026-12-26', 0],
  // On these days the clocks go forward at 2:00, and back at 3:00.
  ['Europe/Berlin', '2026-03-29T07:00Z', '2026-03-29', 9],
  ['Europe/Berlin', '2026-10-25T08:00Z', '2026-10-25', 9],
])('in %s, the time %s is on %s at %d hours', (zone, moment, day, hours) => {
  changeTimeZone(zone);
  expect(dayOf(at(moment))).toBe(day);
  expect(clockHours(at(moment))).toBe(hours);
  expect(packEvents([{eventId: 'e', duration: {start: at(moment)}}], 300)[0]).toMatchObject({
    top: hours * CALENDAR_HOUR_HEIGHT,
    height: CALENDAR_HOUR_HEIGHT,
  });
});

test.each([
  ['UTC', '2026-12-17', 24],
  ['Europe/Berlin', '2026-03-29', 23],
  ['Europe/Berlin', '2026-10-25', 25],
  ['Australia/Lord_Howe', '2026-10-04', 23.5],
  // In Chile, the clocks go forward at midnight.
  ['America/Santiago', '2026-09-06', 23],
])('in %s, the day %s has %d hours, and the next day starts right after it', (zone, day, hours) => {
  changeTimeZone(zone);
  expect((endOf(day).getTime() + 1 - startOf(day).getTime()) / 3600_000).toBe(hours);
  expect(startOf(plusDays(day, 1)).getTime()).toBe(endOf(day).getTime() + 1);
  expect(plusDays(plusDays(day, 1), -1)).toBe(day);
  expect(dayOf(startOf(day))).toBe(day);
});

test('a meeting past midnight is on both days, but not one that ends at midnight', () => {
  changeTimeZone('Europe/Berlin');
  const late = {start: at('2026-12-24T22:30Z'), end: at('2026-12-25T00:00Z')};
  const day = {start: at('2026-12-24T23:00Z'), end: at('2026-12-25T23:00Z')};
  const touched = (span: typeof late) =>
    ['2026-12-24', '2026-12-25', '2026-12-26'].map(one => [startsOn(one, span), touches(one, span)]);
  expect(touched(late)).toEqual([
    [true, true],
    [false, true],
    [false, false],
  ]);
  expect(touched(day)).toEqual([
    [false, false],
    [true, true],
    [false, false],
  ]);
});

test.each([
  ['America/Los_Angeles', undefined],
  ['America/New_York', undefined],
  ['Europe/London', undefined],
  ['Asia/Kolkata', undefined],
  ['Asia/Tokyo', 'America/New_York'],
  // In the next two cases, the second time zone is wrong: some calendar apps send the same one for every
  // meeting.
  ['America/New_York', 'Asia/Kolkata'],
  ['America/New_York', 'Nowhere'],
])(
  'an all-day event created in New York is on the same day in %s, even if its time zone is %s',
  (zone, timeZone) => {
    changeTimeZone(zone);
    const duration = {start: at('2026-12-27T05:00Z'), end: at('2026-12-28T04:59:59.999Z')};
    const event = {eventId: 'e', isAllDay: true, duration, timeZone};
    expect(['2026-12-26', '2026-12-27', '2026-12-28'].filter(day => isOn(day, event))).toEqual([
      '2026-12-27',
    ]);
    expect(timeText(duration, event, {day: dayOf, clock: String, hasDay: true})).toBe('2026-12-27');
  },
);

test('the time of a meeting includes the last day if it differs from the first', () => {
  changeTimeZone('Europe/Berlin');
  const timeUntil = (end: string) =>
    timeText(
      {start: at('2026-12-26T15:00+01:00'), end: at(end)},
      {},
      {
        day: dayOf,
        clock: moment => String(clockHours(moment)),
        hasDay: false,
      },
    );
  expect(timeUntil('2026-12-28T12:00+01:00')).toBe('2026-12-26, 15 - 2026-12-28, 12');
  expect(timeUntil('2026-12-27T00:00+01:00')).toBe('15 - 0');
});

test('a meeting from the day before is at the top of the day, with its remaining length', () => {
  changeTimeZone('Asia/Kathmandu');
  const duration = {start: at('2026-12-25T17:45Z'), end: at('2026-12-25T19:15Z')};
  const heights = ['2026-12-25', '2026-12-26'].map(day => {
    const [{top, height}] = packEvents([{eventId: 'e', duration}], 300, startOf(day).getTime());
    return [top / CALENDAR_HOUR_HEIGHT, height / CALENDAR_HOUR_HEIGHT];
  });
  expect(heights).toEqual([
    [23.5, 1.5],
    [0, 1],
  ]);
});

test("a day stays the same if the phone's time zone changes", () => {
  changeTimeZone('Asia/Tokyo');
  const day = dayOf(at('2026-12-24T23:00Z'));
  const inTokyo = startOf(day).toISOString();
  changeTimeZone('America/Los_Angeles');
  expect([day, plusDays(day, 7), inTokyo, startOf(day).toISOString()]).toEqual([
    '2026-12-25',
    '2027-01-01',
    '2026-12-24T15:00:00.000Z',
    '2026-12-25T08:00:00.000Z',
  ]);
});

test.each(['America/Los_Angeles', 'UTC', 'Asia/Kolkata'])('a due date is on the same day in %s', zone => {
  changeTimeZone(zone);
  const due = '2026-12-28T00:00:00.000Z';
  expect([due, at(due), new Date(due)].map(dueDayText)).toEqual(Array(3).fill('28/12/2026'));
  expect(dueDayText(new Date(2026, 11, 28, 17, 30))).toBe('28/12/2026');
  // The time 4 p.m. in Los Angeles is midnight UTC, which usually marks a day without a time.
  for (const time of ['08:00 am', '04:00 pm', '08:00 pm'])
    expect(dueDayText(dueMoment({date: due, time}))).toBe('28/12/2026');
  expect(['', undefined, 'soon'].map(dueDayText)).toEqual(['', '', '']);
});

test.each([
  [-7, 23, 'far'],
  [-6, 0, 'Last Saturday'],
  [-2, 23, 'Last Wednesday'],
  [-1, 0, 'Yesterday'],
  [0, 23, 'Today'],
  [1, 0, 'Tomorrow'],
  [2, 0, 'Sunday'],
  [6, 23, 'Thursday'],
  [7, 0, 'far'],
])('%d days from a Friday, at %d:00, is called "%s"', (days, hour, label) => {
  changeTimeZone('Europe/Berlin');
  jest.useFakeTimers({now: new Date(2026, 9, 23, 22)}); // the clocks change on Sunday
  expect(dayLabel(new Date(2026, 9, 23 + days, hour).getTime(), {far: () => 'far'})).toBe(label);
  jest.useRealTimers();
});
