import {Q, type Database, type Model} from '@nozbe/watermelondb';
import {accessAsGuest} from '@/lib/accessRules';
import {ageOf} from '@/lib/answerAge';
import {present} from '@/lib/lists';
import {databaseManager} from '../databaseManager';
import {logFailure} from '../logFailure';
import type {BoardMembers, Boards} from '../models';
import {tableNames} from '../tableNames';
import type {BoardNotifications, BoardObject, Logo, MessageObject, Person, PostObject} from '../types';
import {recountBadges} from './badges';
import {findBegun, prepareReceivedBoard, prepareUpsertBoard, prepareUpsertBoards} from './boardRecords';
import {peopleOfItem, prepareUpsertContacts, type MaybePerson} from './contacts';
import {
  boardIdentity,
  changeFirst,
  fetchIn,
  findBoard,
  holdsPosts,
  orFail,
  personId,
  prepareDestroy,
  prepareIfChanged,
  prepareReceived,
  requireFirst,
  trueOrFail,
  uniqueFromEnd,
  writeBatch,
  type Values,
} from './writing';
import {MEMBERS, isNewer, noteChange} from './freshness';
import {prepareUpsertBoardMembers, type MembersOfBoard} from './memberRecords';
import {prepareUpdateQueryItem, type PagingMarks} from './queryItems';
import {prepareDeletion, prepareRemoval} from './unsent';

const peopleOfBoard = (board: BoardObject): MaybePerson[] => [
  ...present(board.recentMembers),
  ...present(board.members),
  board.owner,
  board.creator,
  board.lastModifiedBy,
  ...peopleOfItem(board.lastActivity ?? {}),
];

/** The stored board, by its record id or, for a chat that began on this device, by its server id or person. */
async function findStored(database: Database, board: BoardObject): Promise<Boards | undefined> {
  const [record] = await fetchIn<Boards>(database, tableNames.Boards, 'id', [boardIdentity(board)]);
  const found = record ?? (board.id ? await findBoard(database, board.id) : undefined);
  return found ?? (await findBegun(database, [board])).get(board);
}

/** Stores one board of a server answer and, when asked, gives its record. */
async function storeBoard(
  board: BoardObject | null | undefined,
  returnRecord: boolean,
  prepare: (database: Database, board: BoardObject) => Promise<Model[]>,
): Promise<Boards | null | undefined> {
  if (!board) throw {message: 'NO BOARD'};
  const database = databaseManager.active;
  return orFail('error in updateBoard', async () => {
    await writeBatch(database, () => prepare(database, board));
    recountBadges(database);
    if (returnRecord) return (await findBoard(database, board.id ?? '')) ?? null;
  });
}

/** Changes the board with this server id; without one it fails with false. */
const changeBoard = (_id: string, change: Values | ((board: Boards) => void)) =>
  trueOrFail(async () => recountBadges(await changeFirst(tableNames.Boards, '_id', _id, change)));

const changeMembers = (_id: string, members: Omit<MembersOfBoard, 'boardId'>) =>
  trueOrFail(async () => {
    const database = databaseManager.active;
    const askedAt = ageOf(Object(present(members.members)[0]));
    await writeBatch(database, async () => {
      const board = await findBoard(database, _id);
      if (!board || isNewer(board, MEMBERS, askedAt)) return [];
      noteChange(board, [MEMBERS], askedAt);
      const {membersCount} = members;
      return [
        ...present([membersCount ? prepareReceived(board, {membersCount}, askedAt) : undefined]),
        ...(await prepareUpsertContacts(database, present(members.members))),
        ...(await prepareUpsertBoardMembers(database, [{boardId: board.id, ...members}])),
      ];
    });
  });

/** Removals always answer true: their callers go on in any case. */
async function remove(database: Database, prepare: () => Promise<Model[]>): Promise<true> {
  await writeBatch(database, prepare).catch(logFailure('removing a board'));
  return true;
}

const removeByServerId = (database: Database, _id: string, toldAt?: number) =>
  remove(database, async () => {
    const board = await findBoard(database, _id);
    return board ? prepareRemoval(database, board, toldAt) : [];
  });

/** The user deletes it, with all that was still to be sent. */
async function deleteBoardById(id: string): Promise<true> {
  const database = databaseManager.active;
  await remove(database, async () =>
    prepareDeletion(database, await requireFirst<Boards>(database, tableNames.Boards, 'id', id)),
  );
  recountBadges(database);
  return true;
}

/** `toldAt`: when the answer was asked for that tells of it; what came with it, or later, may bring a board back. */
async function deleteBoardBy_idList(ids: string[], toldAt?: number): Promise<true> {
  const database = databaseManager.active;
  // Each in a write of its own, so that one failure keeps none of the others.
  for (const id of ids) await removeByServerId(database, id, toldAt);
  recountBadges(database);
  return true;
}

export const boardState = {
  /** The task that stores a page of boards and how far back its filter now reaches. */
  updateBoards:
    (
      msgBoardsData?: {boards?: BoardObject[] | null} | null,
      paging?: (PagingMarks & {id?: string}) | null,
      database = databaseManager.active,
    ) =>
    async (): Promise<void> => {
      if (!msgBoardsData?.boards) throw {message: '!msgBoardsData || !msgBoardsData.boards'};
      const boards = present(msgBoardsData.boards);
      const people = boards.flatMap(board => [
        ...peopleOfBoard(board),
        ...present<MessageObject | PostObject>(board.messages ?? board.posts).flatMap(peopleOfItem),
      ]);
      await orFail('error in updateBoards', () =>
        writeBatch(database, async () => [
          ...(await prepareUpsertContacts(database, people)),
          ...(paging && boards.length ? await prepareUpdateQueryItem(database, paging) : []),
          ...(await prepareUpsertBoards(
            database,
            uniqueFromEnd(boards, ({id, clientId}) => id ?? clientId).reverse(),
          )),
        ]),
      );
      recountBadges(database);
    },

  /** Stores the fields and members of a board; its items and last activity only when the board is new. */
  updateBoard: (board?: BoardObject | null, returnRecord = false) =>
    storeBoard(board, returnRecord, async (database, received) => {
      const record = await findStored(database, received);
      if (!record) return prepareUpsertBoard(database, {board: received, update: false});
      const {members, recentMembers, membersCount} = received;
      const askedAt = ageOf(received);
      const isOutdated = isNewer(record, MEMBERS, askedAt);
      if (!isOutdated && present(members).length) noteChange(record, [MEMBERS], askedAt);
      const people = isOutdated ? [] : [{boardId: record.id, members, recentMembers, membersCount}];
      return [
        ...(await prepareUpsertBoardMembers(database, people)),
        ...present([prepareReceivedBoard(record, received, askedAt)]),
      ];
    }),

  /** Stores a board that the server has answered in full, with its people and items. */
  updateBoardForGet: (board?: BoardObject | null, returnRecord = false) =>
    storeBoard(board, returnRecord, async (database, received) => [
      ...(await prepareUpsertContacts(database, peopleOfBoard(received))),
      ...(await prepareUpsertBoards(database, [received])),
    ]),

  doMarkMessagesAsRead: ({
    boardId,
    unreadCount,
    lastMsgReadId,
  }: {
    boardId: string;
    unreadCount?: number;
    lastMsgReadId?: string;
  }) => changeBoard(boardId, {unreadCount: unreadCount || 0, lastReadId: lastMsgReadId}),

  doMarkPostsAsRead: ({
    boardId,
    unreadCount,
    lastReadPostId,
  }: {
    boardId: string;
    unreadCount?: number;
    lastReadPostId?: string;
  }) => changeBoard(boardId, {unreadCount: unreadCount || 0, lastReadId: lastReadPostId}),

  updateUnreadCount: (boardId: string, isRead: boolean) =>
    changeBoard(boardId, {unreadCount: isRead ? 0 : 1}),

  setUnreadCount: (boardId: string, unreadCount: number) => changeBoard(boardId, {unreadCount}),

  updateIsMemberStatus: (boardId: string, isMember: boolean) =>
    trueOrFail(() =>
      changeFirst<Boards>(tableNames.Boards, '_id', boardId, board => {
        board.isMember = isMember;
        if (!isMember && holdsPosts(board.type)) board.access = accessAsGuest(board);
      }),
    ),

  updateMuteStatus: (boardId: string, notifications?: BoardNotifications) =>
    changeBoard(boardId, board => {
      board.notifications = notifications;
    }),

  updateLogo: (boardId: string, logo?: Logo | null) =>
    changeBoard(boardId, board => {
      board.logo = logo ?? undefined;
    }),

  updateStarStatus: (boardId: string, star: boolean) => changeBoard(boardId, {star}),

  /** Given all of them. */
  updateBoardMembers: (boardId: string, members: Person[]) =>
    changeMembers(boardId, {members, membersCount: new Set(present(members).map(personId)).size}),

  /** The access of the people listed; the others stay members as they are. */
  updateMemberAccess: (boardId: string, members: {id: string; access?: number}[]) =>
    changeMembers(boardId, {members, shouldDelete: false}),

  /** Takes a person out of a board, which may be named by its server id or its record id. */
  deleteUserFromThread: (personId: string, boardId: string) => {
    const database = databaseManager.active;
    return remove(database, async () => {
      const board = await findBoard(database, boardId);
      const links = await fetchIn<BoardMembers>(
        database,
        tableNames.BoardMembers,
        'memberId',
        [personId],
        Q.where('member_board_id', board?.id ?? boardId),
      );
      if (board) noteChange(board, [MEMBERS]);
      const membersCount = Math.max(0, (board?.membersCount ?? 0) - links.length);
      return [...links.map(prepareDestroy), ...present([board && prepareIfChanged(board, {membersCount})])];
    });
  },

  deleteBoardById,
  deleteThread: deleteBoardById,
  deleteBoardBy_id: (_id: string) => deleteBoardBy_idList([_id]),
  deleteBoardBy_idList,
};
