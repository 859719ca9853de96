import {addHours, addMinutes, endOfDay, format, startOfDay} from 'date-fns';
import {personId, type Person} from '@/components/people/person';
import {keepPlaces} from '@/components/people/useTicked';
import type {Contacts} from '@/database';
import {
  isPending,
  type CalendarEvent,
  type EventAttachment,
  type EventAttendee,
  type MeetingRoom,
  type ProposedSlot,
} from '@/lib/meetings';
import {fullName, personName} from '@/lib/names';
import type {Coordinates} from '@/platform/location';

/** Whether a guest is free at the meeting's time. */
export type AvailabilityStatus = 'busy' | 'available' | 'unknown';

export interface Guest {
  emailId: string;
  name?: string;
  fN?: string | null;
  lN?: string | null;
  id?: string;
  profileIcon?: string;
  color?: string;
  /** The answer that came with the meeting; once it is known, whether the guest is free. */
  status?: string;
  self?: boolean;
}

/** What the editor holds of a meeting. */
export interface MeetingForm {
  title: string;
  startDate: Date;
  endDate: Date;
  allDay: boolean;
  repeat: string;
  timeZone: string;
  /** The city of the zone; empty until one is picked. */
  timeZoneValue: string;
  meetingLink: string;
  description: string;
  location: string;
  coordinates: Coordinates;
  meetRoom?: MeetingRoom;
  guests: readonly Guest[];
  selectedSlot?: ProposedSlot;
  attachment?: readonly EventAttachment[];
}

export const NO_REPEAT = 'No repeat';
const HALF_HOUR = 30;

/** An hour from the next half hour on. */
export function defaultTimes(now: Date): Pick<MeetingForm, 'startDate' | 'endDate'> {
  const startDate = addMinutes(now, HALF_HOUR - (now.getMinutes() % HALF_HOUR));
  return {startDate, endDate: addHours(startDate, 1)};
}

export const emptyForm = (now: Date): MeetingForm => ({
  title: '',
  ...defaultTimes(now),
  allDay: false,
  repeat: NO_REPEAT,
  timeZone: 'Asia/Kolkata',
  timeZoneValue: '',
  meetingLink: '',
  description: '',
  location: '',
  coordinates: {},
  guests: [],
});

/** What a picked moment changes; an all-day meeting takes the whole of the day. */
export function withTime(form: MeetingForm, type: string, date: Date): Partial<MeetingForm> {
  if (form.allDay) return {startDate: startOfDay(date), endDate: endOfDay(date)};
  if (type !== 'starting') return {endDate: date};
  return {startDate: date, ...(date > form.endDate && {endDate: addHours(date, 1)})};
}

export function withAllDay(form: MeetingForm, allDay: boolean, now: Date): Partial<MeetingForm> {
  if (!allDay) return {allDay, ...defaultTimes(now)};
  const {startDate, endDate} = form;
  // An hour around midnight was not meant to take two days.
  const lastDay = endDate <= addHours(startDate, 1) ? startDate : endDate;
  return {allDay, startDate: startOfDay(startDate), endDate: endOfDay(lastDay)};
}

// Guests

const guestOf = ({emailId, status, self}: EventAttendee, contact: Contacts | null): Guest => ({
  emailId,
  name: fullName(contact) || emailId,
  id: contact?.id ?? '',
  profileIcon: contact?.icon ?? '',
  color: contact?.color,
  status: status ?? '',
  self: self ?? false,
});

const pickedGuest = (person: Person & {source?: string; status?: string}): Guest => ({
  emailId: person.emailId ?? '',
  name: person.source === 'profile' ? person.emailId : personName(person),
  fN: person.fN,
  lN: person.lN,
  status: person.status,
  id: personId(person),
  profileIcon: person.icon,
  color: person.color,
});

export const chooseGuests = (guests: readonly Guest[], chosen: readonly (Guest | Person)[]): Guest[] =>
  keepPlaces(
    guests,
    chosen.map(person => pickedGuest(person as Person)),
  );

/** Someone whom no search finds. */
export const addAddress = (guests: readonly Guest[], emailId: string): readonly Guest[] =>
  guests.some(guest => guest.emailId === emailId)
    ? guests
    : [...guests, {emailId, name: emailId, fN: emailId, status: 'unknown'}];

/** Adds what the server knows of each guest's time. */
export const withAvailability = (guests: readonly Guest[], known: readonly Guest[]): Guest[] =>
  guests.map(guest => ({...guest, ...known.find(({emailId}) => emailId === guest.emailId)}));

// Between the meeting and the form

export const invitedTo = (event: CalendarEvent): readonly EventAttendee[] =>
  (isPending(event) ? event.placeHolderEvent?.invitees : event.attendees) ?? [];

/** `contacts` are the guests known here, in their places. */
export const formOf = (
  event: CalendarEvent,
  contacts: readonly (Contacts | null)[],
): Partial<MeetingForm> => ({
  title: event.title ?? '',
  description: event.description?.trim() ?? '',
  allDay: event.isAllDay ?? false,
  location: event.location ?? '',
  ...(event.duration && {
    startDate: new Date(event.duration.start),
    endDate: new Date(event.duration.end ?? addHours(event.duration.start, 1)),
  }),
  meetRoom: event.rooms?.[0],
  meetingLink: event.meetJoin?.meetingUrl ?? '',
  attachment: event.attachments,
  guests: invitedTo(event).map((guest, index) => guestOf(guest, contacts[index] ?? null)),
});

const WORK_DAYS = ['monday', 'tuesday', 'wednesday', 'thursday', 'friday'];

function recurrenceOf({repeat, startDate}: MeetingForm) {
  switch (repeat) {
    case 'Week days':
      return {frequency: 'daily', byday: WORK_DAYS};
    case 'Weekly':
      return {frequency: 'weekly', byday: [format(startDate, 'EEEE').toLowerCase()]};
    default:
      return {frequency: repeat.toLowerCase(), byday: null};
  }
}

const firstWord = (text = '') => text.split(' ')[0];

/** A meeting of two without a title is named after both. */
function titleOf({title, guests}: MeetingForm, userName: string): string {
  if (title.trim() || !guests.length) return title;
  if (guests.length > 1) return '';
  const [{name, emailId}] = guests;
  return `${firstWord(name || emailId)} , ${firstWord(userName)}`;
}

/** The meeting as it is sent; a request is answered by one of its proposed times. */
export function eventPayload(
  form: MeetingForm,
  user: {emailId?: string; name: string},
  answered?: CalendarEvent,
) {
  const {meetingLink, location, meetRoom, guests, selectedSlot} = form;
  const attendees = guests.length ? guests : [{emailId: user.emailId}];
  return {
    title: titleOf(form, user.name),
    endTime: answered ? selectedSlot?.end : form.endDate.getTime(),
    startTime: answered ? selectedSlot?.start : form.startDate.getTime(),
    description: form.description,
    isAllDay: form.allDay,
    attendees: attendees.map(({emailId}) => ({emailId, optional: false})),
    timeZone: form.timeZone,
    ...(meetRoom?.id && {rooms: [{id: meetRoom.email}]}),
    ...(location && {location: {displayName: location}}),
    ...(meetingLink && {
      onlineMeeting: meetingLink.startsWith('https')
        ? {url: meetingLink, isOnlineMeeting: false}
        : {url: '', isOnlineMeeting: true},
    }),
    ...(form.repeat !== NO_REPEAT && {recurrence: recurrenceOf(form)}),
    ...(answered && {mId: answered.mrIdOrEventId}),
  };
}
