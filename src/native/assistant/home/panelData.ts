import {fieldsOf, objectsOf, type Fields} from '@/lib/fromOthers';
import {HttpMethod, invokeAPICall} from '@/store/api';

/** How the user's day looks. Any field may be missing. */
export interface PanelGreetingData {
  summary?: Fields;
  /** Due today. */
  tasks?: {data?: unknown[]};
  /** Today's meetings, in the server's order. */
  events?: {data?: Fields[]};
}

export interface PanelLayout {
  widgets?: Fields[];
}

/** What a card reports: a text for the bot, or an action to run. */
export type OnItemPress = (item: unknown) => void;

type Completion<T> = (answer?: T) => void;

const PANEL = '/api/1.1/zv/users/:userId/panels/zolva';
const CONTENT_TYPE = 'application/json; charset=UTF-8';

async function ask<T>(url: string, done: Completion<T>) {
  // The panel itself tells that its data is missing.
  const answer = await invokeAPICall({
    url,
    method: HttpMethod.GET,
    contentType: CONTENT_TYPE,
    isQuiet: true,
  }).catch(() => undefined);
  done(answer?.data || undefined);
}

/** Each hands over nothing when its request has failed. */
export const callGreetAPI = (done: Completion<PanelGreetingData>) => void ask(`${PANEL}/data`, done);
export const callPannelDataAPI = (done: Completion<PanelLayout>) => void ask(PANEL, done);

/** A missing count is 0. */
export const countOf = (value: unknown): number => Math.max(0, Number(value) || 0);

export const meetingsOf = (data?: PanelGreetingData) => objectsOf<Fields>(fieldsOf(data?.events).data) ?? [];

const MINUTE_MS = 60_000;
/** Beyond this a day is full, and its further meetings don't matter. */
const FULL_DAY_MS = 5 * 60 * MINUTE_MS;

/** The minutes that today's meetings take; not a number when one of them has no usable times. */
export function getTotalMeetingMins(data?: PanelGreetingData): number {
  let total = 0;
  for (const {duration} of meetingsOf(data)) {
    if (total > FULL_DAY_MS) break;
    if (!duration) continue;
    const {start, end} = fieldsOf(duration);
    total += typeof start === 'number' && typeof end === 'number' ? end - start : NaN;
  }
  return total / MINUTE_MS;
}

export const getTryAskingDdata = (layout?: PanelLayout): Fields[] =>
  (objectsOf<Fields>(layout?.widgets) ?? []).filter(({id}) => id === 'helpUtterances');
