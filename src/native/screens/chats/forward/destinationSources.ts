import {Q, type Database} from '@nozbe/watermelondb';
import {ResourceState, tableNames, type Boards, type QueryItems} from '@/database';
import {CONTAINS, containing, nameAsRead, PERSON_AS_READ} from '@/lib/search';
import {HAS_SOMETHING_TO_SHOW, threadQuery, type Segment} from '../list/threadQuery';
import type {ThreadSource} from '../list/watchThreads';
import {postDestination, shareDestination, type Destination} from './destination';

/** A chat whose first message waits to be sent can't be named to the server yet. */
const IS_ON_SERVER = `"boardState" is not ${ResourceState.DRAFT}`;

/** The user's boards by their names, and any by the name of a member. */
const FOUND = `select "Boards".* from "Boards"
  where "type" in ('directChat', 'groupChat', 'discussion')
    and ${IS_ON_SERVER}
    and ("isMember" = 1 and ${nameAsRead('"name"')} ${CONTAINS} or "id" in (select "member_board_id" from "BoardMembers"
      where "contact_id" in (select "id" from "Contacts" where ${PERSON_AS_READ} ${CONTAINS})))`;
const IN_ORDER = `order by "type", "name"`;

const search = (database: Database, text: string, limit: number, condition: string) =>
  database
    .get<Boards>(tableNames.Boards)
    .query(
      Q.unsafeSqlQuery(
        `${FOUND} and ${condition} ${IN_ORDER} limit ${limit}`,
        Array(2).fill(containing(text)),
      ),
    );

/** Without a filter every stored board counts. */
const ALL = {id: 'everything', lastBoardSortTime: undefined} as unknown as QueryItems;

const MAY_WRITE = `${IS_ON_SERVER} and "isMember" = 1 and "access" >= 25`;

/** Chats and rooms for messages, and for what other apps share; newest first, or what a text finds. */
export const shareDestinations = (
  text: string,
  filter: QueryItems = ALL,
  segment: Segment = 'all',
): ThreadSource<Destination> => ({
  query: (database, limit) =>
    text
      ? search(database, text, limit, `${HAS_SOMETHING_TO_SHOW} and ${MAY_WRITE}`)
      : threadQuery(database, filter, segment, limit, `(${HAS_SOMETHING_TO_SHOW} and ${MAY_WRITE})`),
  row: shareDestination,
  membersOf: ['groupChat', 'discussion'],
});

const MAY_POST = `${IS_ON_SERVER} and "isMember" = 1 and ("type" <> 'discussion' or "access" >= 25)`;

/** The same for posts; they also begin a chat in which nothing has been written yet. */
export const postDestinations = (text: string, filter: QueryItems): ThreadSource<Destination> => ({
  query: (database, limit) =>
    text
      ? search(
          database,
          text,
          limit,
          `${MAY_POST} and "sortTime" >= ${filter.lastBoardSortTime?.getTime() || 0}`,
        )
      : threadQuery(database, filter, 'all', limit, `(${MAY_POST})`),
  row: postDestination,
});
