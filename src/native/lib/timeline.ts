import {addDays, format, isSameDay, subDays} from 'date-fns';
import {getUserId} from './currentUser';
import type {Instant} from './dates';
import {fullName} from './names';

const CLOCK = 'hh:mm a';

type Day = 'today' | 'yesterday' | 'tomorrow' | undefined;

/** Display kind -> date pattern, for lists that don't care about the year. */
const PATTERNS: Record<string, (day: Day) => string> = {
  time: () => CLOCK,
  thread: day => (day === 'today' ? CLOCK : day === 'yesterday' ? "'Yesterday'" : 'MMM d'),
  message: day => (day === 'today' ? "'Today'" : day === 'yesterday' ? "'Yesterday'" : 'MMM d, yyyy'),
  monthNameDateFullyear: () => 'MMM d, yyyy',
  'M/DD/YYYY': () => 'MM/dd/yyyy',
  'DD/M/YYYY': () => 'dd/MM/yyyy',
  'YYYY-MM-DD': () => 'yyyy-MM-dd',
  numberDateTime: () => `dd/MM/yyyy - ${CLOCK}`,
  fulldate: () => `EEE, MMM d, yyyy, ${CLOCK}`,
  postViaEmail: () => `EEEE, d MMM yyyy ${CLOCK}`,
  remiderTime: day =>
    day === 'today'
      ? `${CLOCK}', Today'`
      : day === 'tomorrow'
        ? `${CLOCK}', Tomorrow'`
        : `${CLOCK}, MMM d, yyyy`,
  dateAndTime: () => `EEE, MMM dd , ${CLOCK}`,
  post: day => (day === 'today' ? CLOCK : `MMM dd, ${CLOCK}`),
  discList: day => (day === 'today' ? CLOCK : day === 'yesterday' ? "'Yesterday'" : 'dd/MM/yy'),
};
const weekdayAndDate = () => 'EEE, MMM d';

function dayOf(date: Date): Day {
  const now = new Date();
  if (isSameDay(date, now)) return 'today';
  if (isSameDay(date, subDays(now, 1))) return 'yesterday';
  if (isSameDay(date, addDays(now, 1))) return 'tomorrow';
}

/**
 * A time for notification lists, search filters and e-mails: two digits for the hour, no regard to
 * the present year. Other screens use `getTimeline` of `dates`.
 */
export function timelineFormat(instant: Instant | null | undefined, kind?: string): string {
  const date = new Date(instant ?? NaN);
  if (Number.isNaN(date.getTime())) return '';
  const pattern = kind && Object.hasOwn(PATTERNS, kind) ? PATTERNS[kind] : weekdayAndDate;
  return format(date, pattern(dayOf(date)));
}

interface EventPerson {
  userId?: string;
  firstName?: string | null;
  lastName?: string | null;
  emailId?: string | null;
}

export interface TimelineEvent {
  eventType?: string;
  eventInitiator?: EventPerson | null;
  resources?: (EventPerson & {threadSubject?: string; boardSubject?: string; topicName?: string})[] | null;
}

type Resource = NonNullable<TimelineEvent['resources']>[number];

/** What was done, and to whom: everyone concerned, one value of the first resource, or nobody. */
interface EventWording {
  middle: (place: 'chat' | 'discussion') => string;
  receiver?: 'everyone' | ((first: Resource) => string | null | undefined);
  noTaker?: true;
}

const added: EventWording = {middle: () => ' added ', receiver: 'everyone'};
const removed: EventWording = {middle: () => ' removed ', receiver: 'everyone'};
const left: EventWording = {middle: place => ` left the ${place}`};
const renamed: EventWording = {
  middle: place => ` updated the ${place} name to `,
  receiver: board => board.boardSubject || board.topicName,
};
const unknown: EventWording = {middle: () => '', receiver: 'everyone'};

const EVENTS: Record<string, EventWording> = {
  thread_add_member: added,
  board_add_member: added,
  ws_add_member: added,
  thread_remove_member: removed,
  board_remove_member: removed,
  ws_remove_member: removed,
  thread_member_left: left,
  board_member_left: left,
  ws_member_left: {middle: () => ' left the workspace'},
  thread_subject_change: {
    middle: () => ' changed the group name of this chat to ',
    receiver: thread => thread.threadSubject,
  },
  board_clear_history: {middle: () => ' cleared the chat'},
  board_name_change: renamed,
  board_subject_change: renamed,
  board_description_change: {middle: place => ` updated the ${place} description`},
  board_email_change: {middle: () => ' updated the discussion email to ', receiver: board => board.emailId},
  board_logo_change: {middle: place => ` updated the ${place} logo`},
  board_email: {middle: () => ' enabled the discussion link', receiver: board => board.emailId},
  board_email_enabled: {middle: () => ' can post via email to this discussion'},
  board_email_disabled: {middle: () => 'Email posting is restricted to this discussion', noTaker: true},
  board_created: {middle: place => ` created this ${place}`},
};

/** The sentence that tells a system event, in parts: joined in order taker, middle, receiver, post. */
export function msgTimelineObj(event: TimelineEvent, userId = getUserId(), boardKind?: string) {
  const nameOf = (person?: EventPerson | null, you = 'You') => {
    if (person?.userId && person.userId === userId) return you;
    if (!person?.firstName) return person?.emailId ?? '';
    return fullName({fN: person.firstName, lN: person.lastName});
  };

  const {eventType = '', eventInitiator} = event;
  const resources = event.resources ?? [];
  const {middle, receiver, noTaker} = Object.hasOwn(EVENTS, eventType) ? EVENTS[eventType] : unknown;

  let actionReceiverText = '';
  if (receiver === 'everyone') {
    actionReceiverText =
      resources.length > 1
        ? `${resources.length} others`
        : resources.map(person => nameOf(person, 'you')).join('');
  } else if (receiver && resources[0]) {
    actionReceiverText = receiver(resources[0]) ?? '';
  }
  return {
    actionTakerText: noTaker ? '' : nameOf(eventInitiator),
    actionReceiverText,
    middleText: middle(boardKind === 'discussion' ? 'discussion' : 'chat'),
    postText: '',
  };
}

const MEDIA_WORDS = [
  ['image', 'image'],
  ['audio', 'audio'],
  ['attachment', 'file'],
  ['video', 'video'],
];

/** Names the media of a message, as " 2 images 1 file ". */
export function getAttachmentCount(components?: readonly {componentType?: string}[] | null): string {
  return MEDIA_WORDS.map(([type, word]) => {
    const count = components?.filter(({componentType}) => componentType === type).length ?? 0;
    if (count === 0) return '';
    return count === 1 ? ` 1 ${word} ` : ` ${count} ${word}s`;
  }).join('');
}

type ByteCount = number | string | null | undefined;

const sizeText = (bytes: ByteCount, unit: number, name: string) =>
  `${((Number(bytes) || 0) / unit).toFixed(2)} ${name}`;

export const getFileKilobyteSize = (bytes: ByteCount) => sizeText(bytes, 1024, 'kb');
/** Small files in kB: "0.00 MB" would look empty. */
export const getPrettifiedFileSize = (bytes: ByteCount) =>
  Number(bytes) < 0.1 * 1024 * 1024 ? sizeText(bytes, 1024, 'kB') : sizeText(bytes, 1024 * 1024, 'MB');
