import type {BoardFilesPage} from '@/lib/boardFiles';
import {profileActionTypes} from '../actions/profile';
import {threadListActionTypes as types} from '../actions/chats';
import {answersTo, type Answers} from '../unused/requests';
import {createReducer, keepPayload} from '../reducer';

/** An answer of the server or, after a failure, what was told of it. */
type Answer = any;

export type MessageThreadListState = Answers<'messageThreadList'> & {
  messageThreadListLoading: boolean;
  activeBoardId?: any;
  boardFiles?: BoardFilesPage;
  /** A new text for every failure. */
  boardFilesFail?: string;
  boardsLoading?: boolean;
  searchResult?: Answer;
  gotoPostId?: string;
};

const initial = (): MessageThreadListState => ({
  messageThreadListLoading: false,
  activeBoardId: undefined,
});

export const messageThreadList = createReducer(initial, {
  ...answersTo('messageThreadList'),
  [profileActionTypes.REDUX_FLUSH]: initial,

  [types.MessageThreadListLoading]: state => ({...state, messageThreadListLoading: true}),
  [types.MessageThreadListLoaded]: state => ({...state, messageThreadListLoading: false}),
  [types.GetBoardFiles_SUCCESSFUL]: keepPayload('boardFiles'),
  [types.GetBoardFiles_FAILURE]: keepPayload('boardFilesFail'),
  [types.GetBoardFiles_LOADING]: keepPayload('boardsLoading'),
  [types.UNIVERSAL_SEARCH_SUCCESSFUL]: keepPayload('searchResult'),
  [types.ACTIVE_BOARD_SUCCESSFUL]: keepPayload('activeBoardId'),
  [types.ACTIVE_BOARD_FAILURE]: keepPayload('activeBoardId'),

  [types.GET_GO_TO_POST_SUCCESSFUL]: (state, {gotoPostId}: {gotoPostId: string}) => ({...state, gotoPostId}),
});
