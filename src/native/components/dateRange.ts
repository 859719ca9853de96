import {eachDayOfInterval} from 'date-fns/eachDayOfInterval';
import {format} from 'date-fns/format';
import {isBefore} from 'date-fns/isBefore';
import {isValid} from 'date-fns/isValid';
import {parse} from 'date-fns/parse';
import {parseISO} from 'date-fns/parseISO';
import {set} from 'date-fns/set';
import {startOfDay} from 'date-fns/startOfDay';

/** The chosen days and the visible month of a calendar. */
export interface CalendarState {
  /** The chosen day, if the user chooses a single day. */
  date: Date | null;
  startDate: Date | null;
  endDate: Date | null;
  /** A date in the visible month. Chosen days get the same time of day. */
  displayedDate: Date;
}

/** Returns the fields that change when the user taps a day of the visible month. */
export function tappedDay(
  {startDate, endDate, displayedDate}: CalendarState,
  dayOfMonth: number,
  isRange: boolean,
): Partial<CalendarState> {
  const day = set(displayedDate, {date: dayOfMonth});
  if (!isRange) return {date: day, startDate: null, endDate: null};
  const closesRange = startDate && !endDate && !isBefore(day, startOfDay(startDate));
  return closesRange ? {endDate: day} : {startDate: day, endDate: null, date: null};
}

export function chosenDays({date, startDate, endDate}: Omit<CalendarState, 'displayedDate'>): Date[] {
  const range = startDate ? eachDayOfInterval({start: startDate, end: endDate ?? startDate}) : [];
  return date ? [...range, date] : range;
}

const dayPatterns = ['dd-MM-yyyy', 'MM-dd-yyyy', 'dd/MM/yyyy'];

/** Reads a day in any format that the assistant uses. Returns null if that fails. */
export function readDay(day?: string | number | Date | null): Date | null {
  if (!day) return null;
  const readings =
    typeof day === 'string'
      ? [...dayPatterns.map(pattern => parse(day, pattern, new Date())), parseISO(day)]
      : [new Date(day)];
  const found = readings.find(isValid);
  return found ? startOfDay(found) : null;
}

export const dayKey = (day: Date) => format(day, 'yyyy-MM-dd');
