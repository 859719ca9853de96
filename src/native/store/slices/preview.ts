import {ResourceState} from '@/database';
import {actionTypeGroups} from '@/lib/actionTypes';
import {previewActionTypes as types} from '../actions/preview';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload, type AppAction} from '../reducer';

/** An answer of the server, or nothing yet. */
type Answer = any;

export type PreviewState = {
  searchModeOn: boolean;
  /** Local records of the message that the next one answers, here or in the chat with its sender. */
  reply?: string;
  replyPrivate?: string;
  forwardedMsgObject?: any;
  /** Nothing while the trace loads. */
  messagetraceInfo?: {isSuccess: boolean; data?: Answer};
  /** How the last new chat or direct message went. */
  messageType?: 'sending' | 'success' | 'failure';
  participants?: any[];
  /** The chat with the chosen person, or an empty text when there is none, and when that was found out. */
  oneToOneBoardId?: string;
  laMod: Date;
  thread?: Answer;
  newThread?: Answer;
  error?: string;
  downloadAttachment?: Answer;
  recallMessageInfo?: Answer;
  conatactsSelectedBack?: {value: any; index: number; members: readonly any[]};
  forwardedMsg?: Answer;
  reactMsg?: Answer;
  allDrafts?: any;
  /** What was typed and not sent, by board. */
  draftsSet?: {id: string; text: string}[];
};

const created = new Date();
const initial = (): PreviewState => ({
  searchModeOn: false,
  reply: undefined,
  replyPrivate: undefined,
  forwardedMsgObject: undefined,
  messagetraceInfo: undefined,
  messageType: undefined,
  participants: undefined,
  oneToOneBoardId: undefined,
  laMod: created,
});

const keepThread =
  (messageType: PreviewState['messageType']) =>
  (state: PreviewState, {payload}: AppAction): PreviewState => ({...state, thread: payload, messageType});

export const preview = createReducer<PreviewState>(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.CREATE_THREAD_SUCCESSFUL]: keepThread('success'),
  [types.CREATE_THREAD_FAILURE]: keepThread('failure'),
  [types.SAVE_THREAD_SENDING]: keepThread('sending'),
  [types.SAVE_THREAD_SUCCESSFUL]: (state, {payload}) => {
    const message = payload?.message && {...payload.message, messageState: ResourceState.SENDING};
    return {...state, thread: message ? {...payload, message} : payload, messageType: 'success'};
  },
  [types.SAVE_THREAD_FAILURE]: keepThread('failure'),
  [types.CREATE_NEW_THREAD_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    newThread: payload,
    messageType: 'success',
  }),
  [types.CREATE_NEW_THREAD_FAILURE]: (state, {payload}) => ({
    ...state,
    error: payload,
    messageType: 'failure',
  }),
  [types.DOWNLOAD_ATTACHMENT_SUCCESSFUL]: keepPayload('downloadAttachment'),
  [types.MESSAGETRACE_INFO]: state => ({...state, messagetraceInfo: undefined}),
  [types.MESSAGETRACE_INFO_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    messagetraceInfo: {data: payload, isSuccess: true},
  }),
  [types.MESSAGETRACE_INFO_FAILURE]: state => ({...state, messagetraceInfo: {isSuccess: false}}),
  [types.RECALLMESSAGE_SUCCESSFUL]: keepPayload('recallMessageInfo'),
  [types.SEND_PARTICIPANTS_BACK_SUCCESS]: keepPayload('conatactsSelectedBack'),
  [types.ADD_PARTICIPANTS_SUCCESSFUL]: keepPayload('participants'),
  [types.SEARCH_MODE_ON]: state => ({...state, searchModeOn: true}),
  [types.SEARCH_MODE_OFF]: state => ({...state, searchModeOn: false}),
  [types.STORE_FORWARD_MESSAGE]: keepPayload('forwardedMsgObject'),
  [types.FORWARD_MESSAGE_SUCCESSFUL]: keepPayload('forwardedMsg'),
  [types.REACT_MESSAGE_SUCCESSFUL]: keepPayload('reactMsg'),
  [types.REPLY_TO]: keepPayload('reply'),
  [types.REPLY_TO_PRIVATE]: keepPayload('replyPrivate'),
  [actionTypeGroups.FIND_ONE_TO_ONE.SUCCESS]: (state, {payload}) => ({
    ...state,
    oneToOneBoardId: payload?.oneToOneBoardId ?? '',
    laMod: new Date(),
  }),
  [types.CREATE_DRAFT]: keepPayload('allDrafts'),
  [types.DISCARD_DRAFT]: keepPayload('allDrafts'),
  [types.ADD_DRAFTS_SET]: keepPayload('draftsSet'),
});
