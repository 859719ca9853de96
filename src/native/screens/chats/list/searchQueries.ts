import {Q, type Database} from '@nozbe/watermelondb';
import type {Observable} from 'rxjs';
import {tableNames, type Boards, type Workspaces} from '@/database';

const BOARDS = `select "Boards".* from "Boards"
  where "name" like ?
    or "id" in (select "member_board_id" from "BoardMembers"
      where "contact_id" in (select "id" from "Contacts" where "fN" like ? or "lN" like ?))
    or "wsId" in (select "wsId" from "Workspaces" where "name" like ?)
  order by "sortTime" desc`;
const WORKSPACES = `select "Workspaces".* from "Workspaces" where "name" like ? order by "sortTime" desc`;

// "%" and "_" that the user types match any text and any character, as everywhere in the app.
const patternOf = (text: string) => `%${text}%`;

/** Boards by their name, the name of a member, or that of their workspace. */
export const searchBoards = (database: Database, text: string): Observable<Boards[]> =>
  database
    .get<Boards>(tableNames.Boards)
    .query(Q.unsafeSqlQuery(BOARDS, Array(4).fill(patternOf(text))))
    .observeWithColumns(['updated_at']);

export const searchWorkspaces = (database: Database, text: string): Observable<Workspaces[]> =>
  database
    .get<Workspaces>(tableNames.Workspaces)
    .query(Q.unsafeSqlQuery(WORKSPACES, [patternOf(text)]))
    .observeWithColumns(['updated_at']);
