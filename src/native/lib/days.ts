import {addDays} from 'date-fns/addDays';
import {differenceInCalendarDays} from 'date-fns/differenceInCalendarDays';
import {endOfDay} from 'date-fns/endOfDay';
import {format} from 'date-fns/format';
import {parseISO} from 'date-fns/parseISO';
import {startOfDay} from 'date-fns/startOfDay';
import {fieldsOf, momentOf} from './fromOthers';
import {clockIn, isKnownZone} from './zones';

/**
 * A calendar day as "yyyy-MM-dd". It stays the same day wherever the phone travels, which a moment does not: midnight in
 * Kolkata is the evening before in London.
 */
export type Day = string;

/** When something begins and ends, in milliseconds. */
export interface Span {
  start: number;
  end?: number;
}

/** Reads one that others have sent: nothing without a beginning, and no end before it. */
export function spanOf(value: unknown): Span | undefined {
  const {start, end} = fieldsOf(value);
  const [from, to] = [momentOf(start), momentOf(end)];
  return from === undefined ? undefined : {start: from, end: to && to >= from ? to : undefined};
}

export const dayOf = (moment: Date | number): Day => format(moment, 'yyyy-MM-dd');
export const today = (): Day => dayOf(Date.now());

/** The first moment of the day on this phone: not always midnight, where clocks change at night. */
export const startOf = (day: Day): Date => startOfDay(parseISO(day));
export const endOf = (day: Day): Date => endOfDay(parseISO(day));
export const plusDays = (day: Day, days: number): Day => dayOf(addDays(parseISO(`${day}T12:00`), days));

export const startsOn = (day: Day, span?: Span) => !!span && dayOf(span.start) === day;

/** Whether any part of it lies on the day; what ends at midnight leaves the next day alone. */
export function touches(day: Day, {start, end = start}: Span): boolean {
  return start <= endOf(day).getTime() && (end > startOf(day).getTime() || startsOn(day, {start}));
}

const HOUR_MS = 60 * 60 * 1000;

/**
 * The first and the last day of what takes whole days, made perhaps in another zone. Not all who make it name theirs
 * rightly: only one where it begins at midnight counts. Otherwise the midnight nearest here is meant, which is right for
 * zones up to 12 hours apart.
 */
export function wholeDays({start, end = start}: Span, timeZone = ''): [first: Day, last: Day] {
  const there = isKnownZone(timeZone) ? clockIn(timeZone, start) : undefined;
  const first = dayOf(there && clockHours(there) === 0 ? there : start + 12 * HOUR_MS);
  const count = Math.round((end - start) / (24 * HOUR_MS));
  return [first, plusDays(first, Math.max(count, 1) - 1)];
}

/** How far the clock on the wall has gone at that moment, in hours with fractions. */
export function clockHours(moment: Date | number): number {
  const date = new Date(moment);
  return date.getHours() + date.getMinutes() / 60;
}

const weekday = (moment: number) => format(moment, 'EEEE');

interface DayWording {
  /** A day more than six days ago or ahead. */
  far: (moment: number) => string;
  /** A day from the day after tomorrow on; the weekday unless given. */
  ahead?: (moment: number) => string;
  /** What becomes of "Last Monday", "Yesterday", "Today" and "Tomorrow". */
  near?: (label: string) => string;
}

/** Names a day by how far it is from today: "Last Monday", "Today", "Friday", or a date. */
export function dayLabel(moment: number, {far, ahead = weekday, near = label => label}: DayWording): string {
  const days = differenceInCalendarDays(moment, Date.now());
  if (days < -6 || days > 6) return far(moment);
  if (days > 1) return ahead(moment);
  return near(days < -1 ? `Last ${weekday(moment)}` : ['Yesterday', 'Today', 'Tomorrow'][days + 1]);
}
