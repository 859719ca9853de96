import {actionTypeGroups} from '@/lib/actionTypes';
import {typesNamed} from '../reducer';

export const messageBoardsActionTypes = {
  ...typesNamed('UPDATE_MESSAGE_BOARD', 'UPDATE_WORKSPACE'),
} as const;
const types = messageBoardsActionTypes;

export const messageBoardsActions = {
  updateMessageBoard: (payload: any) => ({type: types.UPDATE_MESSAGE_BOARD, payload}),
  markMessagesAsRead: (params: {boardId: string; lastMsgReadId?: string; unreadCount?: number}) => ({
    type: actionTypeGroups.MARK_MSGS_READ.REQUEST,
    params,
  }),
  markPostsAsRead: (params: {boardId: string; lastReadPostId?: string; unreadCount?: number}) => ({
    type: actionTypeGroups.MARK_POSTS_READ.REQUEST,
    params,
  }),
  /** Tells the chat screen which stored board its new chat became; without an id, that is forgotten. */
  createNewBoard: (boardId?: string) => ({type: actionTypeGroups.CREATE_NEW_BOARD.REQUEST, boardId}),
};
