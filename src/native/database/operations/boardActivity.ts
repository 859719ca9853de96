import {Q, type Database, type Model} from '@nozbe/watermelondb';
import type {LocalDatabase} from '../adapter/LocalDatabase';
import {databaseManager} from '../databaseManager';
import type {Activities, Boards, Posts} from '../models';
import {ResourceState, tableNames} from '../tableNames';
import {noteArrival} from './freshness';
import {
  fetchIn,
  gatheringWrite,
  inBackground,
  prepareCreate,
  prepareIfChanged,
  prepareUpdate,
  requireFirst,
  trueOrFail,
  writeBatch,
} from './writing';
import {prepareUpsertRecentMembers} from './memberRecords';

export interface BoardChange {
  board: Boards;
  /** What the board's last activity now points at. */
  activity?: {message_id?: string; post_id?: string};
}

/** Points boards at their last activity. */
export async function prepareBoardChanges(database: Database, changes: BoardChange[]): Promise<Model[]> {
  const pointing = changes.filter(({activity}) => activity);
  const ids = pointing.flatMap(({board}) => board.lastActivity.id ?? []);
  const stored = new Map(
    (await fetchIn<Activities>(database, tableNames.Activities, 'id', ids)).map(row => [row.id, row]),
  );
  return pointing.flatMap(({board, activity}) => {
    const row = stored.get(board.lastActivity.id ?? '');
    if (row) return prepareIfChanged(row, activity!) ?? [];
    const created = prepareCreate(database, tableNames.Activities, {board_id: board.id, ...activity});
    return [created, prepareUpdate(board, {activity_id: created.id})];
  });
}

/** Where a board stands in the lists, while what arrives is gone through. */
export interface Standing extends BoardChange {
  sortTime: number;
  unreadCount: number;
}

export const standingOf = (board: Boards): Standing => ({
  board,
  sortTime: +(board.sortTime ?? 0),
  unreadCount: board.unreadCount,
});

/** Moves a board up, for something delivered at this time, and counts it if it is to be read. */
export function moveUp(standing: Standing, deliveredOn: number, {isUnread = false, movesTime = true} = {}) {
  if (movesTime) standing.sortTime = deliveredOn;
  if (isUnread) standing.unreadCount++;
  if (movesTime || isUnread) noteArrival(standing.board, deliveredOn, isUnread);
}

export const prepareStandings = async (database: Database, standings: Standing[]): Promise<Model[]> => [
  ...(await prepareBoardChanges(database, standings)),
  // What arrived is noted by itself: an older answer is to be added to, not left out.
  ...standings.flatMap(
    ({board, sortTime, unreadCount}) => prepareIfChanged(board, {sortTime, unreadCount}, 0) ?? [],
  ),
];

const gatherRecentMembers = gatheringWrite(prepareUpsertRecentMembers, {followUps: true});

/** After a new message: nobody waits for it. */
export const refreshRecentMembers = (database: LocalDatabase, boardId: string) =>
  inBackground(gatherRecentMembers(database, boardId));

/** Older pages are stored after newer posts: only the times tell which post is the newest. */
const newestPost = (database: Database, board: Boards) =>
  database
    .get<Posts>(tableNames.Posts)
    .query(
      Q.unsafeSqlQuery(
        `select * from "Posts"
          where "board_id" = ? and "postType" in ('default', 'timeline', 'email', 'forwarded')
            and "messageState" is not ${ResourceState.DELETED}
          order by coalesce(nullif("sortTime", 0), "deliveredOn", 0) desc limit 1`,
        [board.id],
      ),
    )
    .fetch();

export const boardActivity = {
  /** After a post was deleted: the board's newest remaining post becomes its last activity. */
  updateLastActivity: (boardId: string) =>
    trueOrFail(async () => {
      const database = databaseManager.active;
      await writeBatch(database, async () => {
        const board = await requireFirst<Boards>(database, tableNames.Boards, '_id', boardId);
        const [post] = await newestPost(database, board);
        if (!post) throw new Error('This board has no posts.');
        return prepareBoardChanges(database, [{board, activity: {post_id: post.id}}]);
      });
    }),
};
