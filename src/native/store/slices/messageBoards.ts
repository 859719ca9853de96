import {actionTypeGroups} from '@/lib/actionTypes';
import {messageBoardsActionTypes as types} from '../actions/messageBoards';
import {createReducer, keepPayload} from '../reducer';

const {QUERY_ITEM, CREATE_NEW_BOARD} = actionTypeGroups;

export type MessageBoardsState = {
  messageBoardList?: any;
  boards?: any[];
  /** The filter of the board list. */
  filter: string;
  disBoardsTracking: boolean;
  msgBoardsTracking: boolean;
  /** The stored paging mark of a filter. */
  queryItem?: any;
  messageBoardListLoading?: boolean;
  messageApiFailed?: boolean;
  /** The stored boards that content can be shared to. */
  messageBoardListShare?: any[];
  /** The local record of the chat that was just created, until the chat screen has taken it. */
  nBoardId?: string;
};

const initial = (): MessageBoardsState => ({
  messageBoardList: undefined,
  boards: [],
  filter: 'all',
  disBoardsTracking: true,
  msgBoardsTracking: true,
  queryItem: undefined,
});

export const messageBoards = createReducer(initial, {
  [types.MessageBoardsListLoading]: state => ({
    ...state,
    messageBoardListLoading: true,
    messageApiFailed: false,
  }),
  [types.MessageBoardsLoaded]: state => ({...state, messageBoardListLoading: false}),
  [types.GET_MESSAGE_BOARDS_SUCCESSFUL]: keepPayload('messageBoardList'),
  [types.GET_MESSAGE_BOARDS_FAILURE]: state => ({...state, messageApiFailed: true}),
  [types.GET_SHARE_BOARDS_SUCCESSFUL]: keepPayload('messageBoardListShare'),
  [types.GET_CHAT_BOARDS]: keepPayload('boards'),
  [types.GET_UNREAD_BOARDS]: keepPayload('boards'),
  [types.GET_MUTED_BOARDS]: keepPayload('boards'),
  [types.GET_STARRED_BOARDS]: keepPayload('boards'),
  [types.UPDATE_MESSAGE_BOARDS]: (state, {boards}) => ({...state, boards: [...(boards ?? [])]}),
  [types.UPDATE_BOARDS_FILTER]: (state, {filter}) => ({...state, filter}),
  [types.START_OR_STOP_TRACK_MSG_BOARDS_LISTENER]: (state, {params}) => ({
    ...state,
    msgBoardsTracking: params.isTracking,
  }),
  [types.START_OR_STOP_TRACK_DIS_BOARDS_LISTENER]: (state, {params}) => ({
    ...state,
    disBoardsTracking: params.isTracking,
  }),
  [QUERY_ITEM.SUCCESS]: (state, {queryItem}) => ({...state, queryItem}),
  [CREATE_NEW_BOARD.SUCCESS]: (state, {boardId}) => ({...state, nBoardId: boardId}),
  [CREATE_NEW_BOARD.FAILURE]: state => ({...state, nBoardId: undefined}),
});
