import {Q, type Database, type Query} from '@nozbe/watermelondb';
import {ResourceState, tableNames, type Boards, type QueryItems} from '@/database';
import type {BottomTabState} from '@/store/slices/bottomTab';

export type Segment = BottomTabState['activeSegment'];
type Filter = Pick<QueryItems, 'id' | 'lastBoardSortTime'>;

const CHATS = ['directChat', 'groupChat'];
const ROOMS = ['discussion'];

const mutedTill = `case when json_valid("notifications") then json_extract("notifications", '$.mute.till') end`;

/** What each filter asks for; "everything" and those unknown ask for nothing more. */
const FILTERS: Record<string, (() => Q.Clause) | undefined> = {
  starred: () => Q.where('star', true),
  unread: () => Q.where('unreadCount', Q.gt(0)),
  muted: () => Q.unsafeSqlExpr(`${mutedTill} > ${Date.now()}`),
  chats: () => Q.where('type', Q.oneOf(CHATS)),
  discussion: () => Q.where('type', Q.oneOf(ROOMS)),
};
const NARROWED = ['everything', 'chats', 'discussion'];
const SEGMENTS: Record<Segment, string[] | undefined> = {all: undefined, rooms: ROOMS, chats: CHATS};

/** A deleted one is still here for what the user hasn't sent in it, and so is a chat that can begin anew. */
const IS_KEPT = `("boardState" is ${ResourceState.DELETED} or "boardState" is ${ResourceState.DRAFT} and "_id" is '')`;
/** Chats without a message have nothing to show. */
export const HAS_SOMETHING_TO_SHOW = `("type" = 'discussion' or ${IS_KEPT} or exists (
    select 1 from "Activities" join "Messages" on "Messages"."id" = "Activities"."message_id"
    where "Activities"."id" = "Boards"."activity_id"))`;

const IS_DELETED = Q.where('boardState', ResourceState.DELETED);

function conditions({id, lastBoardSortTime}: Filter): Q.Clause[] {
  const own = FILTERS[id]?.();
  return [
    Q.where('type', Q.oneOf([...CHATS, ...ROOMS])),
    Q.or(Q.where('type', Q.notEq(ROOMS[0])), Q.where('isMember', true), IS_DELETED),
    // Older ones are stored with gaps between them until the page that holds them is loaded.
    Q.where('sortTime', Q.gte(lastBoardSortTime?.getTime() || 0)),
    ...(own ? [own] : []),
  ];
}

const boardsWhere = (database: Database, clauses: Q.Clause[]): Query<Boards> =>
  database.get<Boards>(tableNames.Boards).query(...clauses);

/** The newest chats and rooms that a filter and a segment let through. */
export function threadQuery(
  database: Database,
  filter: Filter,
  segment: Segment,
  limit: number,
  condition = HAS_SOMETHING_TO_SHOW,
) {
  const types = NARROWED.includes(filter.id) ? SEGMENTS[segment] : undefined;
  return boardsWhere(database, [
    ...conditions(filter),
    ...(types ? [Q.where('type', Q.oneOf(types))] : []),
    Q.unsafeSqlExpr(condition),
    Q.sortBy('sortTime', Q.desc),
    Q.take(limit),
  ]);
}

/** How many of the server's list are here: there the next page begins, whatever the segment shows of them. */
export const countLoaded = (database: Database, filter: Filter): Promise<number> =>
  boardsWhere(database, [...conditions(filter), Q.unsafeSqlExpr(`not ${IS_KEPT}`)]).fetchCount();
