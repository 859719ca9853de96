import {clockHours, type Span} from '@/lib/days';
import type {CalendarEvent} from '@/lib/meetings';

/** How high an hour is drawn; a day takes 1300. */
export const CALENDAR_HOUR_HEIGHT = 1300 / 24;

const HOUR_MS = 60 * 60 * 1000;
const GAP = 10;

/** A meeting and its box in the day's timeline. */
export interface PackedEvent {
  event: CalendarEvent;
  top: number;
  height: number;
  left: number;
  width: number;
}

const MINUTE_MS = 60 * 1000;
const wholeMinute = (moment: number) => Math.floor(moment / MINUTE_MS) * MINUTE_MS;
/**
 * Nobody sees the seconds: a meeting until 9:30 must not push aside the one from 9:30 on. One that has no end, or ends as
 * it begins, is drawn, and takes its place, for an hour.
 */
function spanOf({duration}: CalendarEvent) {
  const {start, end = start}: Span = duration ?? {start: 0};
  const [from, to] = [start, end].map(wholeMinute);
  return {start: from, end: to > from ? to : from + HOUR_MS};
}
type Taken = ReturnType<typeof spanOf>;
const overlaps = (one: Taken, other: Taken) => one.end > other.start && one.start < other.end;

/**
 * Lays meetings out so that those at the same time stand side by side, each as wide as its neighbours allow. What began
 * before the day did stands at its top.
 */
export function packEvents(events: readonly CalendarEvent[], width: number, dayStart = 0): PackedEvent[] {
  const sorted = [...events].sort((one, other) => {
    const [a, b] = [spanOf(one), spanOf(other)];
    return a.start - b.start || a.end - b.end;
  });

  const packed: PackedEvent[] = [];
  let columns: CalendarEvent[][] = [];
  let groupEnd = 0;
  for (const event of sorted) {
    const span = spanOf(event);
    if (columns.length > 0 && span.start >= groupEnd) {
      packed.push(...layOut(columns, width, dayStart));
      columns = [];
      groupEnd = 0;
    }
    const free = columns.find(column => !overlaps(spanOf(column.at(-1)!), span));
    if (free) free.push(event);
    else columns.push([event]);
    groupEnd = Math.max(groupEnd, span.end);
  }
  return [...packed, ...layOut(columns, width, dayStart)];
}

function layOut(columns: CalendarEvent[][], width: number, dayStart: number): PackedEvent[] {
  const columnWidth = width / columns.length;
  return columns.flatMap((column, index) =>
    column.map(event => {
      const span = spanOf(event);
      const start = Math.max(span.start, dayStart);
      const blocking = columns.findIndex(
        (other, at) => at > index && other.some(one => overlaps(spanOf(one), span)),
      );
      const reach = (blocking < 0 ? columns.length : blocking) - index;
      return {
        event,
        // The place beside the hour's label, also on days that lose or gain an hour.
        top: clockHours(start) * CALENDAR_HOUR_HEIGHT,
        height: ((span.end - start) / HOUR_MS) * CALENDAR_HOUR_HEIGHT,
        left: index * columnWidth,
        width: columnWidth * reach - GAP,
      };
    }),
  );
}

/**
 * How far to scroll so that the next meeting, or else the present, stands an hour below the top. Of another day than
 * today all meetings are still to be seen: there the first one counts.
 */
export function scrollTarget(packed: readonly PackedEvent[], now: Date | number, isToday = true): number {
  const present = clockHours(now) * CALENDAR_HOUR_HEIGHT;
  const next = packed.find(({top}) => !isToday || top >= present);
  return Math.max((next?.top ?? present) - CALENDAR_HOUR_HEIGHT, 0);
}
