import {nothing} from '@/lib/empty';
import {typesNamed, type OnEnd} from '../reducer';
import type {OnStored} from './threadList';

export const discussionActionTypes = {
  ...typesNamed(
    'CREATE_DISCUSSION',
    'GET_DISCUSSIONS',
    'CREATE_POST',
    'DELETE_POSTCOMMENT',
    'GET_POSTS',
    'EDIT_DISCUSSION',
    'EMAILID_UPDATE',
    'MUTE_UN_MUTE',
    'LEAVE_DISCUSSION',
    'DELETE_DISCUSSION',
    'ADD_MEMBER_DISCUSSION',
    'DELETE_POST',
    'STAR_BOARD',
    'MARK_AS_UNREAD',
    'POST_TRACE_INFO_INITITAL',
    'GET_COMMENTS',
    'RESOLVE_COMMENTS',
    'REACT_POST',
    'REACT_COMMENT',
    'CREATE_REMINDER',
    'CHECK_EMAIL_AVAILABILITY',
    'CHECK_EMAIL_AVAILABILITY_SUCCESSFUL',
    'GET_MEMBERS',
    'GET_MEMBERS_SUCCESSFUL',
    'ADD_MEMBER_ACCESS',
    'MARK_AS_READ',
    'FORWARD_POST',
    'UPDATE_POST',
    'UPDATE_POST_COMPONETS',
    'UPDATE_DISCUSSION_BOARD',
  ),
  POST_TRACE_INFO: 'POST_INFO',
  POST_TRACE_INFO_SUCCESSFUL: 'POST_INFO_SUCCESSFUL',
  POST_TRACE_INFO_FAILURE: 'POST_INFO_FAILURE',
} as const;
const types = discussionActionTypes;

type Callback = (...answer: any[]) => void;
type Fields = Record<string, any>;

/** Where something is: `rId` is the room's server id, `cId` a comment's `postId`. */
export type RoomParams = {
  rId?: string;
  wsId?: string;
  postId?: string;
  cId?: string;
  offset?: number;
  limit?: number;
  [more: string]: any;
};
/** A post of a presence event; `flag` says what became of it, `t` is the event's code. */
export type PostChange = {response: any; flag: string; action?: string; t?: string};

const withPayload = (type: string) => (payload?: any) => ({type, payload});
const withParams = (type: string) => (_params: RoomParams) => ({type, _params});
const withBoth = (type: string) => (_params: RoomParams, payload?: any) => ({type, _params, payload});

export const discussionActions = {
  updateBoard: withPayload(types.UPDATE_DISCUSSION_BOARD),
  updatePost: (payload: PostChange) => ({type: types.UPDATE_POST, payload}),
  updatePostComponents: (payload: PostChange) => ({type: types.UPDATE_POST_COMPONETS, payload}),

  checkEmailAvailability: withParams(types.CHECK_EMAIL_AVAILABILITY),
  deleteDiscussion: withParams(types.DELETE_DISCUSSION),
  getBoardMembers: withParams(types.GET_MEMBERS),
  showPostTraceInfo: withParams(types.POST_TRACE_INFO),

  getDiscussions: (_params: RoomParams, payload?: any, onEnd?: OnEnd) => ({
    type: types.GET_DISCUSSIONS,
    _params,
    payload,
    onEnd,
  }),
  /** `isSeen`: by looking at it. */
  markAsRead: (_params: RoomParams, payload?: any, isSeen = false) => ({
    type: types.MARK_AS_READ,
    _params,
    payload,
    isSeen,
  }),
  markAsUnread: withBoth(types.MARK_AS_UNREAD),
  reactComment: withBoth(types.REACT_COMMENT),
  reactPost: withBoth(types.REACT_POST),

  deleteComment: (params: any) => ({type: types.DELETE_POSTCOMMENT, params}),

  /** Fields of `extra` go into the action itself, over those of the same name. */
  addMember: (_params: RoomParams, payload: any, extra: Fields = {}) => ({
    type: types.ADD_MEMBER_DISCUSSION,
    _params,
    payload,
    ...extra,
  }),
  addMemberAccess: (_params: RoomParams, payload: any, updataDiscData?: any, onEnd?: OnEnd) => ({
    type: types.ADD_MEMBER_ACCESS,
    payload,
    _params,
    updataDiscData,
    onEnd,
  }),
  /** `payload1` defines the new room. */
  createDiscussion: (
    payload: any,
    payload1: any,
    _params: RoomParams,
    success: Callback = nothing,
    failure: (status?: string, message?: string) => void = nothing,
    onEnd?: OnEnd,
  ) => ({type: types.CREATE_DISCUSSION, payload, payload1, _params, success, failure, onEnd}),
  createPost: (payload: any, _params: RoomParams, goBack = false, onPostStatus: Callback = nothing) => ({
    type: types.CREATE_POST,
    payload,
    _params,
    goBack,
    onPostStatus,
  }),
  createReminder: (params: any, payloads: any, onFinish: (isSet: boolean) => void = nothing) => ({
    type: types.CREATE_REMINDER,
    payloads,
    params,
    onFinish,
  }),
  deletePost: (_params: RoomParams, callBack: Callback = nothing) => ({
    type: types.DELETE_POST,
    _params,
    callBack,
  }),
  forwardPost: (
    _params: RoomParams,
    payload: any,
    onSuccessCB: Callback = nothing,
    onFailureCB: Callback = nothing,
  ) => ({type: types.FORWARD_POST, payload, _params, onSuccessCB, onFailureCB}),
  getAllPosts: (_params: RoomParams, onStored?: OnStored) => ({
    type: types.GET_POSTS,
    _params,
    ...(onStored && {onStored}),
  }),
  getComments: (_params: RoomParams, onLoaded: Callback = nothing, onStored?: OnStored) => ({
    type: types.GET_COMMENTS,
    _params,
    onLoaded,
    ...(onStored && {onStored}),
  }),
  leaveDiscussion: (_params: RoomParams, payload: any, onSuccessCB: Callback = nothing) => ({
    type: types.LEAVE_DISCUSSION,
    _params,
    payload,
    onSuccessCB,
  }),
  markBoardAsStar: (_params: RoomParams, payload: any, updataDiscData?: any) => ({
    type: types.STAR_BOARD,
    _params,
    payload,
    updataDiscData,
  }),
  muteUnmute: (_params: RoomParams, payload: any, updataDiscData?: any) => ({
    type: types.MUTE_UN_MUTE,
    _params,
    payload,
    updataDiscData,
  }),
  resolveComment: (_params: RoomParams, callBack: Callback = nothing) => ({
    type: types.RESOLVE_COMMENTS,
    _params,
    callBack,
  }),
  /** `callBack` hears whether the server took it, then what it took or why not. */
  updateDiscussion: (
    _params: RoomParams,
    payload: any,
    updataDiscData?: any,
    isPostViaEmail = false,
    friendlyAliasEmailId?: string,
    callBack: Callback = nothing,
  ) => ({
    type: types.EDIT_DISCUSSION,
    _params,
    payload,
    updataDiscData,
    isPostViaEmail,
    friendlyAliasEmailId,
    callBack,
  }),
};
