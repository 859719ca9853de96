import {startOf, dayOf, wholeDays, type Span} from '@/lib/days';
import type {CalendarEvent} from '@/lib/meetings';

interface Wording {
  day: (moment: number | Date) => string;
  clock: (moment: number) => string;
  /** Whether to include the day even if the meeting starts and ends on the same day. */
  hasDay: boolean;
}

/**
 * Formats the time of a meeting. An all-day meeting has only days. Otherwise days are included if the meeting
 * ends on another day.
 */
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
