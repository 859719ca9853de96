import {spanOf, touches, wholeDays, type Day, type Span} from './days';
import {recordsOf, withTexts} from './fromOthers';

/** A guest's answer. Whoever has given none yet "needsAction". */
export type RsvpStatus = 'accepted' | 'declined' | 'tentative' | 'needsAction';

export interface EventAttendee {
  emailId: string;
  name?: string;
  /** The signed-in user. */
  self?: boolean;
  organizer?: boolean;
  optional?: boolean;
  status?: RsvpStatus;
}

/** The signed-in user's answer, as it is sent. */
export interface RsvpUpdate {
  eventId: string;
  user: {email: string; status: RsvpStatus};
}

export interface MeetPoint {
  regionCode?: string;
  label?: string;
  pin?: string;
}

interface Conference {
  iconUri?: string;
  meetPoints?: MeetPoint[];
}

export interface EventAttachment {
  title?: string;
  fileUrl?: string;
  name?: string;
  mimeType?: string;
}

export interface MeetingRoom {
  id?: string;
  /** Meetings refer to their room by this address. */
  email?: string;
  name?: string;
}

export const roomNames = (rooms: readonly MeetingRoom[]) => rooms.map(({name}) => name).join(', ');

export type ProposedSlot = Required<Span>;

/** A meeting, or a request for one that still waits for the user to pick a time. */
export interface CalendarEvent {
  eventId: string;
  /** Of a request: its own id. */
  mrIdOrEventId?: string;
  eventType?: string;
  title?: string;
  duration?: Span;
  isAllDay?: boolean;
  /** The zone in which its times were chosen. */
  timeZone?: string;
  /** Set when it repeats. */
  recurrence?: {frequency?: string; byday?: string[] | null};
  isOnlineMeeting?: boolean;
  meetJoin?: {meetingUrl?: string};
  conferenceData?: Conference;
  where?: string;
  location?: string;
  rooms?: MeetingRoom[];
  attendees?: EventAttendee[];
  isOrganizer?: boolean;
  description?: string;
  attachments?: EventAttachment[];
  placeHolderEvent?: {slots?: Record<string, ProposedSlot>; invitees?: EventAttendee[]};
}

const TEXTS = ['eventId', 'mrIdOrEventId', 'title', 'where', 'location', 'description', 'timeZone'] as const;

/**
 * Meetings as the app can rely on them, from what came: others have written them, with other apps. One without an id can
 * neither be opened nor told from others.
 */
export const readMeetings = (received: unknown): CalendarEvent[] =>
  recordsOf<CalendarEvent>(received, TEXTS).flatMap(event => {
    const eventId = event.eventId || event.mrIdOrEventId;
    if (!eventId) return [];
    const {placeHolderEvent: request, attachments, conferenceData} = event;
    const conference = withTexts<Conference>(conferenceData, ['iconUri']);
    return [
      {
        ...event,
        eventId,
        duration: spanOf(event.duration),
        attendees: guestsOf(event.attendees),
        rooms: recordsOf<MeetingRoom>(event.rooms, ['id', 'email', 'name']),
        attachments:
          attachments && recordsOf<EventAttachment>(attachments, ['title', 'name', 'fileUrl', 'mimeType']),
        meetJoin: withTexts<NonNullable<CalendarEvent['meetJoin']>>(event.meetJoin, ['meetingUrl']),
        conferenceData: conference && {
          ...conference,
          meetPoints: recordsOf<MeetPoint>(conference.meetPoints, ['regionCode', 'label', 'pin']),
        },
        placeHolderEvent: request && {...request, invitees: guestsOf(request.invitees)},
      },
    ];
  });
/** Guests are known by their addresses. */
const guestsOf = (received: unknown) =>
  recordsOf<EventAttendee>(received, ['emailId', 'name', 'status']).filter(({emailId}) => emailId);

/** It waits for the user to pick one of its times. */
export const isPending = (event?: CalendarEvent) => event?.eventType === 'pending';

/** Whether any part of it lies on the day. */
export function isOn(day: Day, {duration, isAllDay, timeZone}: CalendarEvent): boolean {
  if (!duration) return false;
  if (!isAllDay) return touches(day, duration);
  const [first, last] = wholeDays(duration, timeZone);
  return first <= day && day <= last;
}

export const REQUEST_GONE = 'This request was answered or withdrawn';
/**
 * What to say of a meeting that the server no longer has. One time of a series goes also when the series moves, and a
 * request once it is answered.
 */
export function goneText(event?: CalendarEvent) {
  if (!event) return 'You can no longer open this meeting';
  if (isPending(event)) return REQUEST_GONE;
  return `This meeting was ${event.recurrence ? 'moved or cancelled' : 'cancelled'}`;
}

export const meetingTitle = (event: CalendarEvent) => event.title || '(No title)';

const MOST_SLOTS = 100;
/** In the order of their keys: whole numbers first. */
export const proposedSlots = (event?: CalendarEvent): ProposedSlot[] =>
  Object.values(event?.placeHolderEvent?.slots ?? {})
    .slice(0, MOST_SLOTS)
    .flatMap(slot => {
      const {start, end} = spanOf(slot) ?? {};
      return start !== undefined && end !== undefined ? [{start, end}] : [];
    });

const TALLY: [status: RsvpStatus, word: string][] = [
  ['accepted', 'yes'],
  ['declined', 'no'],
  ['tentative', 'maybe'],
  ['needsAction', 'awaiting'],
];

/** How the guests have answered, as "(2 yes, 1 awaiting)". */
export function guestTally(attendees: readonly EventAttendee[] = []): string {
  const counts = TALLY.map(([status, word]) => ({
    count: attendees.filter(guest => guest.status === status).length,
    word,
  }));
  const given = counts.filter(({count}) => count > 0).map(({count, word}) => `${count} ${word}`);
  return `(${given.join(', ')})`;
}

export const isZoomLink = (link: string) => link.includes('zoom');

/** The signed-in user among the guests. */
export const ownGuest = ({attendees}: CalendarEvent, emailId?: string) =>
  attendees?.find(guest => guest.self || (!!emailId && guest.emailId === emailId));

/** Names the icon of an attached file: what stands between the first and the second dot of its name. */
export const attachmentKind = ({title, name}: EventAttachment) => (title ?? name ?? '').split('.')[1];
