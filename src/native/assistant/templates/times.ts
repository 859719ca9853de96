import {format} from 'date-fns/format';
import type {Span} from '@/lib/days';
import {fieldsOf, momentOf} from '@/lib/fromOthers';

export const clock = (moment: number) => format(moment, 'hh:mm a');

/** When something of the bot's begins and ends; nothing without a beginning. */
export function spanOf(value: unknown): Span | undefined {
  const {start, end} = fieldsOf(value);
  const from = momentOf(start);
  return from === undefined ? undefined : {start: from, end: momentOf(end)};
}

/** "Today, 02:00 PM to 03:00 PM"; the day stands a second time only when the end falls on another one. */
export function spanText({start, end}: Span, dayOf: (moment: number) => string, to = ' to '): string {
  const day = dayOf(start);
  const from = `${day}, ${clock(start)}`;
  if (end === undefined) return from;
  const lastDay = dayOf(end);
  return `${from}${to}${lastDay === day ? '' : `${lastDay}, `}${clock(end)}`;
}
