import {deepCopy} from '@/lib/deepCopy';
import {discussionActionTypes as types} from '../actions/discussion';
import {homeActionTypes} from '../actions/home';
import {createReducer, keepPayload} from '../reducer';

/** Posts, boards and people here are records as the server sends them. */
type Row = any;
type RoomList = {wsId?: string; moreAvailable?: boolean; boards?: Row[]};
type PostList = {posts?: Row[]; [field: string]: any};

export type DiscussionState = {
  discDraftArray: any[];
  showLoader?: boolean | string;
  /** The rooms of the workspace that was listed last, and the selected one. */
  activeWsId?: string;
  allDiscussions?: RoomList;
  selectedDisc?: Row;
  activeDiscId?: string;
  activeDiscIndex?: number;
  selectedWs?: any;
  newDiscussion?: any;
  allPosts?: PostList;
  edited?: boolean;
  boardId?: string;
  isPostCreated?: boolean;
  /** Whether the server has older posts of the open room. */
  moreAvailable?: boolean;
  discTitle?: string;
  discContacts?: any[];
  excepContacts?: any;
  isAllWorkspaceMembers?: boolean;
  newDisc?: any;
  postViaEmailId?: any;
  friendlyAliasEmailId?: string;
  checkEmailAvailable?: {status?: 'available' | 'unavailable'} | false;
  posttraceInfo?: {isSuccess: boolean; data?: any};
  muteDiscussionRoom?: any;
  discWorkspaces?: any;
  postReply?: any;
  comments?: Row[];
  replies?: Row[];
  /** When comments or replies came last, in epoch milliseconds. */
  loaded?: number;
  react?: boolean;
  /** The members of one room, the current user first, and that room: take only the list you asked for. */
  boardMembers?: {members?: Row[]};
  boardMembersOf?: string;
  showForwardPopup?: any;
  groupIcon?: string;
  forwardPost?: any;
  boardsAvailability?: any;
  discussionAvailability?: any;
  forwardAvailability?: any;
  noBoards?: any;
  resolveBoard?: any;
  showViewFilesPopup?: any;
  deleteComment?: any;
};

const initial = (): DiscussionState => ({discDraftArray: []});

const replace = (rows: Row[] | undefined, matches: (row: Row) => boolean, change: (row: Row) => Row) =>
  rows?.map(row => (matches(row) ? change(row) : row));
const isLater = (time: any, than: any) => new Date(time).getTime() > new Date(than).getTime();

export const discussion = createReducer<DiscussionState>(initial, {
  [homeActionTypes.SHOW_LOADER]: keepPayload('showLoader'),

  // Rooms
  [types.ACTIVE_WORKSPACE]: keepPayload('selectedWs'),
  [types.ACTIVE_WORKSPACE_ID_SUCCESSFUL]: keepPayload('activeWsId'),
  [types.CREATE_DISCUSSION_SUCCESSFUL]: keepPayload('newDiscussion'),
  [types.GET_DISCUSSIONS_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    activeWsId: payload.wsId,
    allDiscussions: payload,
    selectedDisc: payload.boards?.[0],
    activeDiscId: payload.boards?.[0]?.id,
    activeDiscIndex: 0,
  }),
  [types.GET_DISCUSSIONS_FAILURE]: state => ({...state, allDiscussions: {boards: []}}),
  [types.ACTIVE_DISCUSSION_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    selectedDisc: deepCopy(payload),
    activeDiscId: payload.boardId,
    activeDiscIndex: state.allDiscussions?.boards?.findIndex(({id}) => id === payload.boardId),
  }),
  [types.DISC_WORKSPACES_SUCCESSFUL]: keepPayload('discWorkspaces'),
  [types.MUTE_UN_MUTE_SUCCESSFUL]: (state, {payload: {muteDiscussionRoom, boardId, muteObj}}) => ({
    ...state,
    muteDiscussionRoom,
    allDiscussions: state.allDiscussions && {
      ...state.allDiscussions,
      boards: replace(
        state.allDiscussions.boards,
        ({id}) => id === boardId,
        room => ({...room, settings: {...room.settings, mute: muteObj}}),
      ),
    },
  }),
  [types.STAR_BOARD_SUCCESSFUL]: state => ({...state}),
  [types.RESOLVED_BOARD_SUCCESSFUL]: keepPayload('resolveBoard'),
  [types.GET_EXISTING_CONTACT_SUCCESSFUL]: keepPayload('boardsAvailability'),
  [types.BOARD_AVAILABLE]: keepPayload('discussionAvailability'),
  [types.FORWARD_BOARD]: keepPayload('forwardAvailability'),
  [types.NO_BOARDS]: keepPayload('noBoards'),

  // Members
  [types.GET_MEMBERS_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    boardMembers: payload.boardMembers,
    boardMembersOf: payload.boardId,
    checkEmailAvailable: false,
  }),
  [types.ADD_MEMBER_ACCESS_SUCCESSFUL]: (state, {payload, boardId, accessVal}) => {
    const isMember = ({id}: Row) => id === payload.userId;
    const withAccess = (rows?: Row[]) => replace(rows, isMember, member => ({...member, ...accessVal}));
    return {
      ...state,
      allDiscussions: state.allDiscussions && {
        ...state.allDiscussions,
        boards: replace(
          state.allDiscussions.boards,
          ({id}) => id === boardId,
          room => ({...room, members: withAccess(room.members)}),
        ),
      },
      boardMembers: state.boardMembers && {
        ...state.boardMembers,
        members: withAccess(state.boardMembers.members),
      },
    };
  },

  // Posts
  [types.CREATE_POST_SUCCESSFUL]: (state, {payload, boardId}) =>
    payload ? {...state, allPosts: {posts: payload}, edited: false, boardId} : state,
  [types.CREATE_POST_FAILURE]: state => ({...state, isPostCreated: false}),
  [types.ADD_NEW_MESSAGE_TO_PROP]: (state, {payload}) => ({
    ...state,
    allPosts: {...state.allPosts, posts: [payload, ...(state.allPosts?.posts ?? [])]},
  }),
  [types.GET_POSTS_SUCCESSFUL]: (state, {moreAvailable}) => ({...state, edited: false, moreAvailable}),
  [types.CLEAR_POSTS_SUCCESSFUL]: (state, {payload}) => ({...state, allPosts: payload, edited: false}),
  [types.POST_LOADER_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    allPosts: {...state.allPosts, posts: payload},
    edited: false,
  }),
  [types.EDIT_POST_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    allPosts: state.allPosts && {
      ...state.allPosts,
      posts: replace(
        state.allPosts.posts,
        ({postId}) => postId === payload.postId,
        ({author}) => ({
          ...payload,
          author,
          ...(isLater(payload.lastModified, payload.createdOn) && {edited: true}),
        }),
      ),
    },
    edited: true,
  }),
  [types.POST_TRACE_INFO_INITITAL]: state => ({...state, posttraceInfo: undefined}),
  [types.POST_TRACE_INFO_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    posttraceInfo: {data: payload, isSuccess: true},
  }),
  [types.POST_TRACE_INFO_FAILURE]: state => ({...state, posttraceInfo: {isSuccess: false}}),
  [types.FORWARD_POST_SUCCESSFUL]: keepPayload('forwardPost'),

  // Comments and replies
  [types.REPLY_POST_SUCCESSFUL]: keepPayload('postReply'),
  [types.GET_COMMENTS_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    comments: payload?.allComments?.comments,
    loaded: Date.now(),
    react: false,
    edited: false,
  }),
  [types.GET_REPLIES_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    replies: payload?.replies?.replies,
    loaded: Date.now(),
    react: false,
    edited: false,
  }),
  [types.REACT_COMMENT_SUCCESSFUL]: (state, {payload: {pId, cId, comment, reaction}}) => {
    const reacted = ({...answered}: Row) => {
      delete answered.currentReaction;
      return reaction ? {...answered, currentReaction: reaction} : answered;
    };
    return {
      ...state,
      allPosts: state.allPosts && {
        ...state.allPosts,
        posts: replace(
          state.allPosts.posts,
          ({postId}) => postId === pId,
          post => ({
            ...post,
            comments: replace(
              post.comments,
              ({postId}) => postId === cId,
              () => reacted(comment[0]),
            ),
          }),
        ),
      },
      react: true,
      edited: false,
    };
  },
  [types.DELETE_POSTCOMMENT_SUCCESSFUL]: keepPayload('deleteComment'),

  // The room being made, and its e-mail address
  [types.DISC_TITLE_SUCCESSFUL]: keepPayload('discTitle'),
  [types.DISC_DRAFT_SUCCESSFUL]: keepPayload('discDraftArray'),
  [types.DISCUSSION_STATUS_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    newDisc: payload,
    excepContacts: payload === true ? {members: [], isAllMembers: true} : {},
    isAllWorkspaceMembers: true,
  }),
  [types.DISC_CONTACTS_SUCCESSFUL]: keepPayload('discContacts'),
  [types.EXCEPTION_CONTACTS_SUCCESSFUL]: keepPayload('excepContacts'),
  [types.WORKSPACE_MEMBERS_SUCCESSFUL]: keepPayload('isAllWorkspaceMembers'),
  [types.REFRESH_PROPS]: state => ({
    ...state,
    excepContacts: {},
    isAllWorkspaceMembers: false,
    discTitle: '',
    discContacts: [],
    groupIcon: '',
  }),
  [types.POST_VIA_EMAIL_SUCCESSFUL]: keepPayload('postViaEmailId'),
  [types.EMAILID_UPDATE]: (state, {payload}) => ({
    ...state,
    friendlyAliasEmailId: payload.friendlyAliasEmailId,
  }),
  [types.CHECK_EMAIL_AVAILABILITY_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    checkEmailAvailable: deepCopy(payload.checkEmailAvailable),
  }),

  [types.SHOW_FORWARDPOSTANDMSG]: keepPayload('showForwardPopup'),
  [types.SHOW_VIEWFILESMODAL]: keepPayload('showViewFilesPopup'),
});
