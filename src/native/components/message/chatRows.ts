import {getTimeline, type Instant} from '@/lib/dates';
import {emptyArray} from '@/lib/empty';
import {generateId} from '@/lib/ids';

/** What the rows of a message list are made of: stored messages and posts, or objects like them. */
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

/** Sets the display fields on each message: of a run from one side within a minute only the newest shows its time. */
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

/** A time that was never set may also read as the first moment of 1970. */
const isSet = (time?: Instant | null): time is Instant => !!time && new Date(time).getUTCFullYear() !== 1970;
const localDay = (time: Instant) => new Date(time).toDateString();

const dayRow = (deliveredOn: DayRow['deliveredOn']): DayRow => ({
  id: generateId(),
  postId: generateId(),
  type: 'clientSideTimeline',
  deliveredOn,
});

/** Puts a row with the date after the items of each day; newest first and drawn upwards, it stands above them. */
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
