import {startOf, dayOf, wholeDays, type Span} from '@/lib/days';
import type {CalendarEvent} from '@/lib/meetings';

interface Wording {
  day: (moment: number | Date) => string;
  clock: (moment: number) => string;
  /** The day is named also when the meeting begins and ends on the same one. */
  hasDay: boolean;
}

/** When a meeting takes place: days for one that takes them as a whole, else times, with their days when they differ. */
export function timeText(
  span: Span | undefined,
  {isAllDay, timeZone}: Pick<CalendarEvent, 'isAllDay' | 'timeZone'>,
  {day, clock, hasDay}: Wording,
): string {
  if (!span) return '';
  if (isAllDay) return [...new Set(wholeDays(span, timeZone))].map(one => day(startOf(one))).join(' - ');
  const {start, end} = span;
  const isOneDay = end === undefined || dayOf(Math.max(start, end - 1)) === dayOf(start);
  const text = (moment: number, withDay: boolean) => `${withDay ? `${day(moment)}, ` : ''}${clock(moment)}`;
  const from = text(start, hasDay || !isOneDay);
  return end === undefined ? from : `${from} - ${text(end, !isOneDay)}`;
}
