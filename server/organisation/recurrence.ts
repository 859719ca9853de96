import {clockIn, isKnownZone, momentIn} from '../../src/native/lib/zones';
import type {Meeting} from './types';

const DAY = 24 * 60 * 60 * 1000;
const WEEKDAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'];

/** Whether a series that began on one day also meets on the other. */
function meetsOn({frequency, byday}: NonNullable<Meeting['recurrence']>, first: Date, day: Date): boolean {
  if (byday) return byday.includes(WEEKDAYS[day.getDay()]);
  switch (frequency) {
    case 'daily':
      return true;
    case 'weekly':
      return day.getDay() === first.getDay();
    case 'monthly':
      return day.getDate() === first.getDate();
    case 'yearly':
      return day.getDate() === first.getDate() && day.getMonth() === first.getMonth();
    default:
      return false;
  }
}

/** The meeting as it takes place between the two moments: a series once for each time it meets. */
export function occurrences(meeting: Meeting, from: number, to: number): Meeting[] {
  const length = meeting.end - meeting.start;
  const isWithin = ({start, end}: Meeting) => start <= to && end > from;
  const all = isWithin(meeting) ? [meeting] : [];
  if (!meeting.recurrence) return all;

  // A series keeps to the days and hours of the place where it was planned, whatever the clock here shows.
  const zone = meeting.timeZone && isKnownZone(meeting.timeZone) ? meeting.timeZone : '';
  const first = clockIn(zone, meeting.start);
  // No further back than a year: to go through ages day by day would keep everybody else waiting.
  const day = clockIn(zone, Math.max(meeting.start, from - length - DAY, to - 366 * DAY));
  day.setHours(0, 0, 0, 0);
  for (const last = clockIn(zone, to); day <= last; day.setDate(day.getDate() + 1)) {
    if (!meetsOn(meeting.recurrence, first, day)) continue;
    const clock = new Date(day);
    clock.setHours(first.getHours(), first.getMinutes(), first.getSeconds(), first.getMilliseconds());
    const next = occurrenceAt(meeting, momentIn(zone, clock).getTime());
    if (next.start > meeting.start && isWithin(next)) all.push(next);
  }
  return all;
}

/** One time that a series meets, by its start. */
export const occurrenceAt = (meeting: Meeting, start: number): Meeting =>
  start === meeting.start
    ? meeting
    : {...meeting, id: `${meeting.id}@${start}`, start, end: start + meeting.end - meeting.start};

/** The id of one time that a series meets, in the id of the series and the time. */
export function splitId(id: string): {seriesId: string; start?: number} {
  const [seriesId, start] = id.split('@');
  return {seriesId, start: start ? Number(start) : undefined};
}
