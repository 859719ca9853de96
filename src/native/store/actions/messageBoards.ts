import {actionTypeGroups} from '@/lib/actionTypes';

export const messageBoardsActions = {
  /** Tells the chat screen which stored board its new chat became; without an id, that is forgotten. */
  createNewBoard: (boardId?: string) => ({type: actionTypeGroups.CREATE_NEW_BOARD.REQUEST, boardId}),
};
