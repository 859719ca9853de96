import type {Model} from '@nozbe/watermelondb';
import {originOf} from '@/platform/links';

/** What the screen reads of a board: a stored one, or a description from a search or a link. */
export interface WebBoard {
  id: string;
  _id?: string;
  bId?: string;
  wsId?: string;
  type?: string | null;
  name?: string | null;
  payload?: {url?: string; pages?: {id: string}[]} | null;
  rows?: {id: string}[];
}

/** A notification about one row of a table names the row itself. */
export interface RowOfNotification {
  isFromBellNotf?: boolean;
  type?: string;
  pageId?: string;
  tableId?: string;
  rowId?: string;
}

type Values = Record<string, unknown>;
export interface Account {
  authorization: Values;
  userInfo: Values;
}

const BOOKKEEPING = ['_status', '_changed'];
/** A stored row by its columns. */
export const rowValues = ({_raw}: Model): Values =>
  Object.fromEntries(Object.entries(_raw).filter(([column]) => !BOOKKEEPING.includes(column)));

const PACKAGED = ['document', 'table', 'tableRows'];
/** Whether the app's own page for tables and documents shows the board. */
export const isPackaged = ({type}: WebBoard) => PACKAGED.includes(type ?? '');

/** What the page is told to show, and for whom. */
function formData(board: WebBoard, route: RowOfNotification, account: Account) {
  const place = route.isFromBellNotf
    ? {pageId: route.pageId, tableId: route.tableId, rowId: route.rowId}
    : {pageId: board.payload?.pages?.[0]?.id, tableId: board.id, rowId: board.rows?.[0]?.id};
  const {pageId = '', tableId = '', rowId = ''} = place;
  return {...account, wsId: board.wsId, boardId: board._id || board.bId || board.id, pageId, tableId, rowId};
}

const EVENTS: Record<string, string> = {
  table: 'initTableApp',
  tableRows: 'initTableRow',
  document: 'initDocApp',
};

export interface Call {
  name: string;
  argument: unknown;
}

interface Request {
  board: WebBoard;
  route: RowOfNotification;
  account: Account;
  /** What an earlier page in its place had not saved. */
  written?: unknown;
  /** Of the page that asks. */
  origin: string;
  appServer: string;
}

/**
 * The answer to a page that is ready. Pages from the web get to know the account only when they come from the app
 * server: whoever makes a board chooses its address, and the account holds the session.
 */
export function startCall({board, route, account, written, origin, appServer}: Request): Call | undefined {
  if (isPackaged(board)) {
    const kind = (route.isFromBellNotf && route.type) || board.type || '';
    const data = {...formData(board, route, account), written};
    return {name: 'initializeTableApp', argument: {event: EVENTS[kind], data}};
  }
  const trusted = originOf(appServer);
  const isTrusted = origin === trusted && originOf(board.payload?.url) === trusted;
  return isTrusted ? {name: 'updateAccountDetails', argument: account} : undefined;
}

/** A posted message; one without an event for a text of another form. */
export function messageOf(text: string): {
  event?: string;
  payload?: {activeRowId?: string; written?: unknown; address?: string};
} {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    return {};
  }
}
