import type {CalendarEvent} from '@/lib/meetings';
import {
  addAddress,
  chooseGuests,
  defaultTimes,
  emptyForm,
  eventPayload,
  formOf,
  withAllDay,
  withAvailability,
  withTime,
  type MeetingForm,
} from './meetingForm';

const now = new Date(2026, 11, 25, 10, 7, 42); // a Friday
const empty = emptyForm(now);
const user = {emailId: 'demo@example.com', name: 'Alex Morgan'};
const guest = (name: string) => ({emailId: `${name}@example.com`, name: `${name} Smith`});

test('a new meeting starts with the next half hour', () => {
  expect(defaultTimes(now)).toEqual({
    startDate: new Date(2026, 11, 25, 10, 30, 42),
    endDate: new Date(2026, 11, 25, 11, 30, 42),
  });
  expect(defaultTimes(new Date(2026, 11, 25, 23, 30)).startDate).toEqual(new Date(2026, 11, 26));
});

test.each<[string, Partial<MeetingForm>, object]>([
  [
    'nobody else',
    {title: ' '},
    {title: ' ', attendees: [{emailId: 'demo@example.com', optional: false}], timeZone: 'Asia/Kolkata'},
  ],
  ['one guest and no title', {guests: [guest('mira')]}, {title: 'mira , Alex'}],
  ['two guests and no title', {title: ' ', guests: [guest('mira'), guest('yuki')]}, {title: ''}],
  [
    'a link',
    {meetingLink: 'https://a.com/b'},
    {onlineMeeting: {url: 'https://a.com/b', isOnlineMeeting: false}},
  ],
  ['a link to be made', {meetingLink: 'Google Meet'}, {onlineMeeting: {url: '', isOnlineMeeting: true}}],
  ['a room', {meetRoom: {id: 'r', email: 'r@rooms.com'}}, {rooms: [{id: 'r@rooms.com'}]}],
  ['a place', {location: 'Roof'}, {location: {displayName: 'Roof'}}],
  ['a weekly repeat', {repeat: 'Weekly'}, {recurrence: {frequency: 'weekly', byday: ['friday']}}],
  ['a monthly repeat', {repeat: 'Monthly'}, {recurrence: {frequency: 'monthly', byday: null}}],
  [
    'a repeat on work days',
    {repeat: 'Week days'},
    {recurrence: {frequency: 'daily', byday: ['monday', 'tuesday', 'wednesday', 'thursday', 'friday']}},
  ],
])('a meeting with %s is sent so', (_, changes, sent) =>
  expect(eventPayload({...empty, ...changes}, user)).toMatchObject(sent),
);

test('nothing is sent of what a meeting lacks', () =>
  expect(Object.keys(eventPayload({...empty, meetRoom: {name: 'No id'}}, user))).toEqual([
    'title',
    'endTime',
    'startTime',
    'description',
    'isAllDay',
    'attendees',
    'timeZone',
  ]));

test('a request is answered by one of its times', () => {
  const request: CalendarEvent = {
    eventId: 'e',
    mrIdOrEventId: 'm1',
    eventType: 'pending',
    title: 'Interview',
    duration: {start: 1, end: 2},
    placeHolderEvent: {slots: {a: {start: 30, end: 40}}, invitees: [guest('samuel')]},
  };
  const form = {...empty, ...formOf(request, []), selectedSlot: {start: 30, end: 40}};
  expect(eventPayload(form, user, request)).toMatchObject({
    title: 'Interview',
    startTime: 30,
    endTime: 40,
    mId: 'm1',
    attendees: [{emailId: 'samuel@example.com'}],
  });
});

test('a start after the end moves the end, and an all-day meeting takes whole days', () => {
  const form = {...empty, ...withTime(empty, 'starting', new Date(2026, 11, 26, 9))};
  expect(form.endDate).toEqual(new Date(2026, 11, 26, 10));
  expect(withTime(form, 'starting', form.endDate)).toEqual({startDate: form.endDate});

  const allDay = {...form, endDate: new Date(2026, 11, 27, 1), ...withAllDay(form, true, now)};
  expect(allDay.startDate).toEqual(new Date(2026, 11, 26));
  const picked = withTime(allDay, 'ending', new Date(2026, 11, 30, 15));
  expect(picked).toEqual({
    startDate: new Date(2026, 11, 30),
    endDate: new Date(2026, 11, 30, 23, 59, 59, 999),
  });
  expect(withAllDay(allDay, false, now)).toMatchObject(defaultTimes(now));

  const late = emptyForm(new Date(2026, 11, 25, 22, 45));
  expect(withAllDay(late, true, now).endDate).toEqual(new Date(2026, 11, 25, 23, 59, 59, 999));
});

test('guests keep their places and answers; who is unticked goes, who is new follows', () => {
  const guests = [{...guest('mira'), status: 'accepted'}, guest('yuki')];
  const found = {_id: 'u-nora', emailId: 'nora@example.com', fN: 'Nora', lN: 'Fitz'} as any;
  const chosen = chooseGuests(guests, [found, guests[0]]);
  expect(chosen).toMatchObject([guests[0], {emailId: 'nora@example.com', name: 'Nora Fitz', id: 'u-nora'}]);

  const all = addAddress(addAddress(chosen, 'new@example.com'), 'mira@example.com');
  const known = withAvailability(all, [{emailId: 'mira@example.com', status: 'busy'}]);
  expect(known.map(({emailId, status}) => `${emailId} ${status}`)).toEqual([
    'mira@example.com busy',
    'nora@example.com undefined',
    'new@example.com unknown',
  ]);
});
