import type {Database, Model} from '@nozbe/watermelondb';
import type {QueryItems} from '../models';
import {tableNames} from '../tableNames';
import type {ServerTime} from '../types';
import {asTime} from './columns';
import {fetchIn} from './find';
import {collect, prepareRow, prepareUpdate} from './prepare';

/** How far back the chat list has been loaded for a filter, as reported by the server. */
export interface PagingMarks {
  moreAvailable?: boolean;
  lastBoardSortTime?: ServerTime;
}

const FILTERS = [
  {id: 'everything', name: 'Messages', filter: 'all', icon: 'DR_Everything', active: true},
  {id: 'discussion', name: 'Rooms', filter: 'discussion', icon: 'Discussion_Icon', active: false},
  {id: 'chats', name: 'Chats', filter: 'chats', icon: 'DR_Chat', active: false},
  {id: 'starred', name: 'Starred', filter: 'starred', icon: 'DR_Starred', active: true},
  {id: 'muted', name: 'Muted', filter: 'muted', icon: 'Mute', active: true},
  {id: 'unread', name: 'Unread', filter: 'unread', icon: 'See', active: true},
].map((filter, index) => ({...filter, index}));

type FilterId = 'everything' | 'discussion' | 'chats' | 'starred' | 'muted' | 'unread';
export type FilterMarks = {[id in FilterId]?: PagingMarks};

/**
 * Prepares the changes that store how far back the chat list has been loaded for each of its filters.
 * `lastBoardSortTime` is only replaced by an earlier time.
 */
export const prepareUpsertQueryItems = (database: Database, answer: FilterMarks): Promise<Model[]> =>
  collect(
    async add => {
      const covered = FILTERS.filter(({id}) => answer[id as FilterId]);
      if (!covered.length) return;
      const rows = await fetchIn<QueryItems>(
        database,
        tableNames.QueryItems,
        'id',
        covered.map(({id}) => id),
      );
      const stored = new Map(rows.map(row => [row.id, row]));

      for (const filter of covered) {
        const marks = answer[filter.id as FilterId] as PagingMarks;
        const lastBoardSortTime = asTime(marks.lastBoardSortTime);
        const row = stored.get(filter.id);
        const values = {moreAvailable: !!marks.moreAvailable, active: filter.active, laMod: Date.now()};
        if (!row) {
          add(prepareRow(database, tableNames.QueryItems, {...filter, ...values, lastBoardSortTime}));
        } else {
          const isEarlier = lastBoardSortTime && +row.lastBoardSortTime > lastBoardSortTime;
          add(prepareUpdate(row, {...values, ...(isEarlier && {lastBoardSortTime})}));
        }
      }
    },
    {allOrNothing: true},
  );

/**
 * Prepares the rows of the chat list's filters for an account without boards, so that the app doesn't try to
 * load more boards.
 */
export const prepareFirstQueryItems = (database: Database): Promise<Model[]> =>
  collect(async add => {
    const rows = database.get<QueryItems>(tableNames.QueryItems);
    if (await rows.query().fetchCount()) return;
    const values = {moreAvailable: false, laMod: Date.now()};
    for (const filter of FILTERS) add(prepareRow(database, tableNames.QueryItems, {...filter, ...values}));
  });

/**
 * Stores how far back a filter of the chat list has been loaded. Call this after storing another page of its
 * boards.
 */
export const prepareUpdateQueryItem = (
  database: Database,
  page?: (PagingMarks & {id?: string}) | null,
): Promise<Model[]> =>
  collect(async add => {
    const {id, moreAvailable, lastBoardSortTime} = page ?? {};
    if (!id) return;
    const [row] = await fetchIn<QueryItems>(database, tableNames.QueryItems, 'id', [id]);
    const marks = {moreAvailable, lastBoardSortTime: asTime(lastBoardSortTime), laMod: Date.now()};
    if (row) add(prepareUpdate(row, marks));
  });
