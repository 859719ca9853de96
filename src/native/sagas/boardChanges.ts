import {call} from 'redux-saga/effects';
import {BoardsDao} from '@/database/operations';
import {server, type Task} from './steps';

/** Changes that chats and rooms share. Boards are named by the server's id here. */

export const BOARDS = '/api/1.1/zv/boards';

/** The local record, whose id is another one where the board began on this device. */
export function* recordIdOf(boardId: string): Task {
  const board = yield call(BoardsDao.getSingleBoard, boardId);
  return board?.id;
}

export function* removeStored(boardId: string): Task {
  const recordId = yield* recordIdOf(boardId);
  if (recordId) yield call(BoardsDao.deleteBoardById, recordId);
}

export function* mute(boardId: string, wish: {mute: number; on: boolean}): Task {
  const {data} = yield server.put(`${BOARDS}/${boardId}/usersettings`, wish);
  yield call(BoardsDao.updateMuteStatus, boardId, data);
  return data;
}
