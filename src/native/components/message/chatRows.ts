import {getTimeline, type Instant} from '@/lib/dates';
import {emptyArray} from '@/lib/empty';
import {generateId} from '@/lib/ids';

/** The fields of a message or post that the functions below need. */
interface ListItem {
  sentOn?: Instant | null;
  deliveredOn?: Instant | null;
  isSender?: boolean;
}

export interface DisplayFields {
  showSenderName: boolean;
  showSenderTime: boolean;
  prettifiedTime: string;
}

export interface DayRow {
  id: string;
  postId: string;
  type: 'clientSideTimeline';
  deliveredOn: Instant | null | undefined;
}

const MINUTE_MS = 60000;

/**
 * Sets the display fields of each message. If the user sends several messages within a minute, only the
 * newest shows its time. The same applies to successive messages from other people.
 */
export function modifyThreadMessages<T extends ListItem>(messages: T[]): (T & DisplayFields)[] {
  return messages.map((item, index) => {
    const newer = messages[index - 1];
    const isInRun =
      !!newer &&
      newer.isSender === item.isSender &&
      Math.abs(Number(new Date(newer.sentOn ?? 0)) - Number(new Date(item.sentOn ?? 0))) < MINUTE_MS;
    return Object.assign(item, {
      showSenderName: true,
      showSenderTime: !isInRun,
      prettifiedTime: getTimeline(item.sentOn, 'time'),
    });
  });
}

/** Whether the time is set. A missing time can also be stored as 0, which is in 1970. */
const isSet = (time?: Instant | null): time is Instant => !!time && new Date(time).getUTCFullYear() !== 1970;
const localDay = (time: Instant) => new Date(time).toDateString();

const dayRow = (deliveredOn: DayRow['deliveredOn']): DayRow => ({
  id: generateId(),
  postId: generateId(),
  type: 'clientSideTimeline',
  deliveredOn,
});

/**
 * Adds a row with the date after the messages of each day. The list starts with the newest message and is
 * drawn from the bottom up, so the date is above these messages on the screen.
 */
export function groupMessages<T extends Omit<ListItem, 'isSender'>>(items?: T[] | null): (T | DayRow)[] {
  if (!Array.isArray(items) || !items.length) return emptyArray;
  const rows: (T | DayRow)[] = [];
  let previous: Instant | null | undefined;
  for (const item of items) {
    if (previous && isSet(item.deliveredOn) && localDay(item.deliveredOn) !== localDay(previous)) {
      rows.push(dayRow(previous));
    }
    rows.push(item);
    previous = isSet(item.deliveredOn) ? item.deliveredOn : item.sentOn;
  }
  rows.push(dayRow(previous));
  return rows;
}

export const loadMessagesToState = <T extends ListItem>(messages: T[]) =>
  groupMessages(modifyThreadMessages(messages));
