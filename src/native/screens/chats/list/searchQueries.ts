import {Q, type Database} from '@nozbe/watermelondb';
import type {Observable} from 'rxjs';
import {ResourceState, tableNames, type Boards, type Workspaces} from '@/database';
import {CONTAINS, containing, nameAsRead, PERSON_AS_READ} from '@/lib/textSearch';

/**
 * If the user has left a workspace, the search only finds those of its boards in which they are still a
 * member.
 */
const BOARDS = `select "Boards".* from "Boards"
  where "boardState" is not ${ResourceState.DELETED} and ("isMember" = 1 or "wsId" not in (select "id" from "Workspaces" where "isMember" = 0))
    and (${nameAsRead('"name"')} ${CONTAINS}
    or "id" in (select "member_board_id" from "BoardMembers"
      where "contact_id" in (select "id" from "Contacts" where ${PERSON_AS_READ} ${CONTAINS}))
    or "wsId" in (select "wsId" from "Workspaces" where ${nameAsRead('"name"')} ${CONTAINS}))
  order by "sortTime" desc`;
const WORKSPACES = `select "Workspaces".* from "Workspaces" where "isMember" = 1 and ${nameAsRead('"name"')} ${CONTAINS} order by "sortTime" desc`;

/** Finds boards by their own name, the name of a member, or the name of their workspace. */
export const searchBoards = (database: Database, text: string): Observable<Boards[]> =>
  database
    .get<Boards>(tableNames.Boards)
    .query(Q.unsafeSqlQuery(BOARDS, Array(3).fill(containing(text))))
    .observeWithColumns(['updated_at']);

export const searchWorkspaces = (database: Database, text: string): Observable<Workspaces[]> =>
  database
    .get<Workspaces>(tableNames.Workspaces)
    .query(Q.unsafeSqlQuery(WORKSPACES, [containing(text)]))
    .observeWithColumns(['updated_at']);
