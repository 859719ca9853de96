import type {MessageObject} from '@/database';
import {isOwn} from '@/database/operations';
import {present} from '@/lib/lists';
import {HttpMethod, isFinal, type ApiCall} from '@/store/api';
import type {Request} from './sessionRequests';

interface Sent {
  /** The id that this device gave it; the server keeps it. */
  clientId: string;
  /** When the user wrote it. */
  writtenAt: number;
  send: ApiCall;
  /** Lists the newest of its kind on the server, under this key of the answer. */
  list: {url: string; key: 'messages' | 'posts' | 'comments' | 'boards'};
}

/** What was sent, from the answer to it: some servers answer with the item itself, others name it. */
export const sentItem = (answer: any) => (answer?.boards ? answer.boards[0] : (answer?.message ?? answer));

const keyOf = ({send, clientId}: Sent) => `${send.url} ${clientId}`;
const appStarted = Date.now();
/** What went out in this run of the app and was not refused. A chat shares its client id with its first message. */
const sent = new Set<string>();

/**
 * Creates something on the server, and never twice: a lost answer is no refusal. What may have arrived at an
 * earlier try, also one before this start of the app, is looked for first. Gives the answer, or what was found.
 */
export const sendOnce = async (request: Request, wish: Sent): Promise<any> =>
  (await findArrived(request, wish)) ?? sendNew(request, wish);

/** For what `findArrived` has not found. */
export async function sendNew(request: Request, wish: Sent): Promise<any> {
  const {send} = wish;
  const key = keyOf(wish);
  sent.add(key);
  try {
    return sentItem((await request(send))?.data);
  } catch (failure) {
    if (isFinal(failure)) sent.delete(key);
    throw failure;
  }
}

const PAGE = 50;
/** By so much the clocks of phone and server may differ. */
const CLOCKS_MS = 60 * 60_000;

/** What an earlier try has made: looks through the newest of its kind, back to the time when it was written. */
export async function findArrived(request: Request, wish: Sent) {
  const {clientId, writtenAt, list} = wish;
  if (!sent.has(keyOf(wish)) && writtenAt >= appStarted) return undefined;
  for (let offset = 0; ; offset += PAGE) {
    const url = `${list.url}offset=${offset}&limit=${PAGE}`;
    const {data} = (await request({url, method: HttpMethod.GET})) ?? {};
    const items = present<MessageObject>(data?.[list.key]);
    const arrived = items.find(item => item.clientId === clientId && isOwn(item));
    if (arrived) return arrived;
    const oldest = +new Date(items.at(-1)?.sortTime ?? 0);
    if (!data?.moreAvailable || oldest < writtenAt - CLOCKS_MS) return undefined;
  }
}
