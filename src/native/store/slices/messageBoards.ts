import {actionTypeGroups} from '@/lib/actionTypes';
import {createReducer} from '../reducer';

const {CREATE_NEW_BOARD} = actionTypeGroups;

export type MessageBoardsState = {
  /** The local record of the chat that was just created, until the chat screen has taken it. */
  nBoardId?: string;
};

export const messageBoards = createReducer((): MessageBoardsState => ({}), {
  [CREATE_NEW_BOARD.REQUEST]: (state, {boardId}) => ({...state, nBoardId: boardId || undefined}),
});
