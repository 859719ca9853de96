import {clockIn, isKnownZone, momentIn} from '../../src/native/lib/timeZones';
import type {Meeting} from './types';

const DAY = 24 * 60 * 60 * 1000;
const WEEKDAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'];

/** Whether a series that started on the day `first` also takes place on `day`. */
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

/** Returns the occurrences of a meeting between `from` and `to`. Most meetings have only one. */
export function occurrences(meeting: Meeting, from: number, to: number): Meeting[] {
  const length = meeting.end - meeting.start;
  const isWithin = ({start, end}: Meeting) => start <= to && end > from;
  const all = isWithin(meeting) ? [meeting] : [];
  if (!meeting.recurrence) return all;

  // A series keeps the weekday and hour of the time zone in which it was planned, not those of this computer.
  const zone = meeting.timeZone && isKnownZone(meeting.timeZone) ? meeting.timeZone : '';
  const first = clockIn(zone, meeting.start);
  // Looks at one year at most. The loop runs once per day, so a much longer range would block the server.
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

/** Returns the occurrence of a recurring meeting that starts at `start`. */
export const occurrenceAt = (meeting: Meeting, start: number): Meeting =>
  start === meeting.start
    ? meeting
    : {...meeting, id: `${meeting.id}@${start}`, start, end: start + meeting.end - meeting.start};

/** Splits the id of an occurrence into the id of its recurring meeting and its start. */
export function splitId(id: string): {seriesId: string; start?: number} {
  const [seriesId, start] = id.split('@');
  return {seriesId, start: start ? Number(start) : undefined};
}
