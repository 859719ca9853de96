import {actionTypeGroups} from '@/lib/actionTypes';
import {previewActionTypes as types} from '../actions/preview';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload} from '../reducer';

/** An answer of the server, or nothing yet. */
type Answer = any;

export type PreviewState = {
  searchModeOn: boolean;
  /** Local records of the message that the next one answers, here or in the chat with its sender. */
  reply?: string;
  replyPrivate?: string;
  /** Nothing while the trace loads. */
  messagetraceInfo?: {isSuccess: boolean; data?: Answer};
  /** The chat with the chosen person, or an empty text when there is none, and when that was found out. */
  oneToOneBoardId?: string;
  laMod: Date;
  conatactsSelectedBack?: {value: unknown; index: number; members: readonly {id: string}[]};
  /** What was typed and not sent, by board. */
  draftsSet?: {id: string; text: string}[];
};

const created = new Date();
const initial = (): PreviewState => ({
  searchModeOn: false,
  reply: undefined,
  replyPrivate: undefined,
  messagetraceInfo: undefined,
  oneToOneBoardId: undefined,
  laMod: created,
});

export const preview = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.MESSAGETRACE_INFO]: state => ({...state, messagetraceInfo: undefined}),
  [types.MESSAGETRACE_INFO_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    messagetraceInfo: {data: payload, isSuccess: true},
  }),
  [types.MESSAGETRACE_INFO_FAILURE]: state => ({...state, messagetraceInfo: {isSuccess: false}}),
  [types.SEND_PARTICIPANTS_BACK_SUCCESS]: keepPayload('conatactsSelectedBack'),
  [types.SEARCH_MODE_ON]: state => ({...state, searchModeOn: true}),
  [types.SEARCH_MODE_OFF]: state => ({...state, searchModeOn: false}),
  [types.REPLY_TO]: keepPayload('reply'),
  [types.REPLY_TO_PRIVATE]: keepPayload('replyPrivate'),
  [actionTypeGroups.FIND_ONE_TO_ONE.SUCCESS]: (state, {payload}: {payload?: {oneToOneBoardId: string}}) => ({
    ...state,
    oneToOneBoardId: payload?.oneToOneBoardId ?? '',
    laMod: new Date(),
  }),
  [types.ADD_DRAFTS_SET]: keepPayload('draftsSet'),
});
