import {format} from 'date-fns/format';
import type {Span} from '@/lib/days';

export const clock = (moment: number) => format(moment, 'hh:mm a');

/** Returns "Today, 02:00 PM to 03:00 PM". The end also gets a day if it is on another day than the start. */
export function spanText({start, end}: Span, dayOf: (moment: number) => string, to = ' to '): string {
  const day = dayOf(start);
  const from = `${day}, ${clock(start)}`;
  if (end === undefined) return from;
  const lastDay = dayOf(end);
  return `${from}${to}${lastDay === day ? '' : `${lastDay}, `}${clock(end)}`;
}
