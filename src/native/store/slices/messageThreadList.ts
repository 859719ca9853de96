import type {BoardFile} from '@/lib/boardFiles';
import {profileActionTypes} from '../actions/profile';
import {threadListActionTypes as types} from '../actions/threadList';
import {createReducer, keepPayload} from '../reducer';

/** An answer of the server or, after a failure, what was told of it. */
type Answer = any;

export type MessageThreadListState = {
  messageThreadListLoading: boolean;
  /** Turns over with every read mark: its change counts, not its value. */
  threadSeen: any;
  boardList: any[];
  boardMessages: any[];
  activeBoardId?: any;
  scrollToBottom: boolean;
  boardDeletedSuccess: boolean;
  /** Whether the open chat has older messages on the server. */
  moreMessages: boolean;
  firstLoad: boolean;
  messageIdToScroll: string;
  /** The message being edited: the server's id and the local record. */
  moreThreadsAvailable?: boolean;
  error?: string;
  boardFiles?: {files?: BoardFile[]; moreAvailable?: boolean; nextPageToken?: string; reset: boolean};
  /** A new text for every failure. */
  boardFilesFail?: string;
  boardsLoading?: boolean;
  searchResult?: Answer;
  newChat?: Answer;
  usermuteUnmuteThread?: Answer;
  muteUnmuteThread?: Answer;
  dropdownThread?: Answer;
  starredMessageThread?: Answer;
  clearChatHistory?: Answer;
  deleteChatMessage?: Answer;
  boardMembersAfterDelete?: any[];
  changedGroupName?: Answer;
  deletedUserDetail?: Answer;
  userLeftConversation?: boolean;
  unreadThread?: Answer;
  messageId?: string;
  messageAvailability?: any;
  selectedForwardMessageID?: any;
  activeThreadMembers?: any;
  /** The surroundings of the post or message to open, and its id. */
  goToPostDetail?: Answer;
  gotoPostId?: string;
  goToMessageDetail?: Answer;
  gotoMessageId?: string;
  messageResolveResponse?: Answer;
  resolveThread?: Answer;
  resolvepost?: Answer;
  /** The board whose open chat is to load its messages anew. */
  refresh_chat_screen?: string;
};

const initial = (): MessageThreadListState => ({
  messageThreadListLoading: false,
  threadSeen: false,
  boardList: [],
  boardMessages: [],
  activeBoardId: undefined,
  scrollToBottom: false,
  boardDeletedSuccess: false,
  moreMessages: true,
  firstLoad: false,
  messageIdToScroll: '',
});

const sentAt = ({sentOn}: any) => new Date(sentOn).getTime();

export const messageThreadList = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,

  [types.MessageThreadListLoading]: state => ({...state, messageThreadListLoading: true}),
  [types.MessageThreadListLoaded]: state => ({...state, messageThreadListLoading: false}),
  [types.MessageThreadList_SUCCESSFUL]: (state, {moreThreadsAvailable}) => ({...state, moreThreadsAvailable}),
  [types.MessageThreadList_FAILURE]: keepPayload('error'),
  [types.GET_BOARD_MESSAGES_FAILURE]: keepPayload('error'),
  [types.SET_THREAD_LIST_FAILURE]: keepPayload('error'),
  [types.SET_THREAD_LIST_SUCCESSFUL]: keepPayload('boardList'),
  [types.OnlyThreadList_SUCCESSFUL]: keepPayload('unreadThread'),
  [types.GetBoardFiles_SUCCESSFUL]: keepPayload('boardFiles'),
  [types.GetBoardFiles_FAILURE]: keepPayload('boardFilesFail'),
  [types.GetBoardFiles_LOADING]: keepPayload('boardsLoading'),
  [types.UNIVERSAL_SEARCH_SUCCESSFUL]: keepPayload('searchResult'),

  [types.SEND_MESSAGE_TO_THREAD_SUCCESS]: (state, {payload}) => {
    if (!payload?.message) return state;
    const messages = state.boardMessages.concat(payload.message);
    return {...state, boardMessages: messages.sort((one, other) => sentAt(other) - sentAt(one))};
  },
  [types.GET_BOARD_MESSAGES_SUCCESSFUL]: (state, {messages}) => ({...state, boardMessages: messages}),
  [types.UPDATE_BOARD_MESSAGES]: (state, {messages, firstLoad}) => ({
    ...state,
    boardMessages: [...messages],
    firstLoad,
  }),
  [types.SET_THREAD_MESSAGE_SUCCESSFUL]: keepPayload('boardMessages'),
  [types.SET_THREAD_MESSAGE_FAILURE]: keepPayload('boardMessages'),
  [types.GET_BOARD_MORE_MESSAGES]: (state, {moreMessages}) => ({...state, moreMessages}),
  [types.GET_BOARD_MORE_MESSAGES_TRUE]: keepPayload('moreMessages'),
  [types.SCROLL_TO_MESSAGE]: keepPayload('messageIdToScroll'),
  [types.SET_MESSAGE_ID_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    messageId: Object.values<any>(payload).at(-1)?.messageId,
  }),
  [types.MESSAGE_AVAILABILITY]: keepPayload('messageAvailability'),
  [types.REFRESH_CHAT_SCREEN]: keepPayload('refresh_chat_screen'),

  [types.NEWCHAT_SUCCESSFUL]: keepPayload('newChat'),
  [types.NEWCHAT_FAILURE]: keepPayload('newChat'),
  [types.ACTIVE_BOARD_SUCCESSFUL]: keepPayload('activeBoardId'),
  [types.ACTIVE_BOARD_FAILURE]: (state, {payload}) => ({
    ...state,
    activeBoardId: payload,
    boardMessages: [],
  }),

  [types.CHANGE_GROUP_NAME_SUCCESSFUL]: keepPayload('changedGroupName'),
  [types.MUTE_UNMUTE_THREAD_SUCCESSFUL]: keepPayload('usermuteUnmuteThread'),
  [types.MUTE_UNMUTE_THREAD_FAILURE]: keepPayload('usermuteUnmuteThread'),
  [types.MUTE_FAILURE]: keepPayload('usermuteUnmuteThread'),
  [types.MUTE_SUCCESSFUL]: keepPayload('muteUnmuteThread'),
  [types.DROPDOWNMESSAGE_SUCCESSFUL]: keepPayload('dropdownThread'),
  [types.DROPDOWNMESSAGE_FAILURE]: keepPayload('dropdownThread'),
  [types.STAR_MESSAGE_SUCCESSFUL]: keepPayload('starredMessageThread'),
  [types.STAR_MESSAGE_FAILURE]: keepPayload('starredMessageThread'),
  [types.UPDATE_THREAD_USER_LIST]: keepPayload('activeThreadMembers'),

  [types.MARK_BOARD_AS_READ_SUCCESSFUL]: state => ({...state, threadSeen: !state.threadSeen}),
  [types.MARK_BOARD_AS_READ_FAILURE]: keepPayload('threadSeen'),
  [types.MARK_UNREAD_THREAD_SUCCESSFUL]: keepPayload('unreadThread'),
  [types.MARK_UNREAD_THREAD_FAILURE]: keepPayload('unreadThread'),

  [types.CLEAR_USER_CHAT_HISTORY_SUCCESSFUL]: keepPayload('clearChatHistory'),
  [types.CLEAR_USER_CHAT_HISTORY_FAILURE]: keepPayload('clearChatHistory'),
  [types.DELETE_USER_CHAT_MESSAGE_SUCCESSFUL]: keepPayload('deleteChatMessage'),
  [types.DELETE_USER_CHAT_MESSAGE_FAILURE]: keepPayload('deleteChatMessage'),
  [types.DELETE_GROUP_CHAT_FAILURE]: keepPayload('deleteChatMessage'),
  [types.DELETE_GROUP_CHAT_SUCCESSFUL]: state => ({...state, boardDeletedSuccess: true}),
  [types.DELETE_USER_FROM_GROUP_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    boardMembersAfterDelete: payload?.members,
  }),
  [types.DELETE_USER_FROM_GROUP_FAILURE]: (state, {payload}) => ({
    ...state,
    deletedUserDetail: payload,
    userLeftConversation: false,
  }),

  [types.GET_GO_TO_POST_SUCCESSFUL]: (state, {payload, gotoPostId}) => ({
    ...state,
    goToPostDetail: payload,
    gotoPostId,
  }),
  [types.GET_GO_TO_MESSAGE_SUCCESSFUL]: (state, {payload, gotoMessageId}) => ({
    ...state,
    goToMessageDetail: payload,
    gotoMessageId,
    messageId: '',
  }),
  [types.SET_FORWARD_MESSAGE_ID_SUCCESSFUL]: keepPayload('selectedForwardMessageID'),
  [types.MESSAGE_RESOLVE_SUCCESSFUL]: keepPayload('messageResolveResponse'),
  [types.MESSAGE_RESOLVE_FAILURE]: state => ({...state, messageResolveResponse: undefined}),
  [types.RESOLVE_NOTIFICATION_THREAD_SUCCESS]: keepPayload('resolveThread'),
  [types.RESOLVE_NOTIFICATION_POST_SUCCESS]: keepPayload('resolvepost'),
});
