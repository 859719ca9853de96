import {actionTypeGroups} from '@/lib/actionTypes';
import {typesNamed} from '../reducer';

export const messageBoardsActionTypes = {
  ...typesNamed(
    'GET_BOARDS',
    'GET_SHARE_BOARDS',
    'UPDATE_MESSAGE_BOARD',
    'UPDATE_MSG_BOARDS_TRACKING',
    'GET_MESSAGE_BOARDS_SUCCESSFUL',
    'GET_MESSAGE_BOARDS_FAILURE',
    'GET_SHARE_BOARDS_SUCCESSFUL',
    'GET_CHAT_BOARDS',
    'GET_UNREAD_BOARDS',
    'GET_MUTED_BOARDS',
    'GET_STARRED_BOARDS',
    'UPDATE_MESSAGE_BOARDS',
    'UPDATE_BOARDS_FILTER',
    'START_OR_STOP_TRACK_MSG_BOARDS_LISTENER',
    'START_OR_STOP_TRACK_DIS_BOARDS_LISTENER',
    'UPDATE_WORKSPACE',
    'REMOVE_FROM_WORKSPACES',
    'GET_MESSAGE_BOARDS',
    'ADD_BOARDS_LISTENER',
    'GET_ALL_BOARDS',
    'REMOVE_BOARDS_LISTENER',
  ),
  MessageBoardsListLoading: 'MESSAGE_BOARDS_LOADING',
  MessageBoardsLoaded: 'MESSAGE_BOARDS_LOADED',
} as const;
const types = messageBoardsActionTypes;

export const messageBoardsActions = {
  getBoards: (_params: {queryParam: string}) => ({type: types.GET_BOARDS, _params}),
  getAllBoards: (_params: {queryParam: string}) => ({type: types.GET_BOARDS, _params}),
  getShareBoards: (_params: {limit: number; offset: number; queryParam: string}) => ({
    type: types.GET_SHARE_BOARDS,
    _params,
  }),
  updateMessageBoard: (payload: any) => ({type: types.UPDATE_MESSAGE_BOARD, payload}),
  startOrStopTrackingMsgBoards: (params: {isTracking: boolean}) => ({
    type: types.UPDATE_MSG_BOARDS_TRACKING,
    params,
  }),
  markMessagesAsRead: (params: {boardId: string; lastMsgReadId?: string; unreadCount?: number}) => ({
    type: actionTypeGroups.MARK_MSGS_READ.REQUEST,
    params,
  }),
  markPostsAsRead: (params: {boardId: string; lastReadPostId?: string; unreadCount?: number}) => ({
    type: actionTypeGroups.MARK_POSTS_READ.REQUEST,
    params,
  }),
  getQueryItem: (filter: string) => ({type: actionTypeGroups.QUERY_ITEM.REQUEST, filter}),
  /** Tells the chat screen which stored board its new chat became; without an id, that is forgotten. */
  createNewBoard: (boardId?: string) => ({type: actionTypeGroups.CREATE_NEW_BOARD.REQUEST, boardId}),
  getMessageBoardsAction: () => ({type: types.GET_MESSAGE_BOARDS}),
  getChatBoards: () => ({type: types.GET_CHAT_BOARDS}),
  getUnreadBoards: () => ({type: types.GET_UNREAD_BOARDS}),
  getMutedBoards: () => ({type: types.GET_MUTED_BOARDS}),
  getStarredBoards: () => ({type: types.GET_STARRED_BOARDS}),
  addBoardsListener: (params: any) => ({type: types.ADD_BOARDS_LISTENER, params}),
};
