import {nothing} from '@/lib/empty';
import {typesNamed, type OnEnd} from '../reducer';

export const workspaceActionTypes = typesNamed(
  'GET_WORKSPACE',
  'GET_WORKSPACE_LIST',
  'GET_WS_LIST_LAYOUT',
  'CREATE_WORKSPACE',
  'GET_WS_BOARDS',
  'STAR_WORKSPACE',
  'SORT_WORKSPACE',
  'SORT_STARRED',
  'STAR_AND_SORT_WORKSPACE',
  'BROWSE_WORKSPACE',
  'REQUEST_TO_JOIN_WORKSPACE',
  'GET_WORKSPACE_DATA',
  'SEND_WS_INVITE',
  'ACCEPT_TO_JOIN_WORKSPACE',
  'CHECK_NAME_AVAILABILITY',
  'CHANGE_BOARD_LINK_SCOPE',
  'GET_ACTIVE_WS_MEMBERS',
  'DELETE_WS',
  'ADD_NEW_BOARD',
  'GET_BN_AVAILABILITY',
  'EDIT_BOARD',
  'DELETE_BOARD',
  'GET_SPECIFIC_BOARD_DATA',
  'REQUESTED_MEMBER_ACTION',
  'EDIT_WORKSPACE',
  'UPDATE_WORKSPACE',
  'ADD_BOARDS',
  'REMOVE_WS_MEMBER',
  'GET_ALL_ROLES',
  'CHANGE_MEMBER_ACCESS',
  'GET_WORKSPACE_TABLE_DETAIL',
  'GET_TABLE_HEADER_DETAIL',
  'EDIT_TABLE_ROW',
  'DELETE_WORKSSPACE',
  'DELETE_WORKSSPACE_DB',
  'GET_RECENT_WS',
  'GET_WORKSPACE_LIST_SUCCESSFUL',
  'GET_WORKSPACE_LIST_FAILURE',
  'WS_LIST_LAYOUT',
  'CREATE_WORKSPACE_STATUS',
  'GET_WS_BOARDS_SUCCESS',
  'SET_ACTIVE_WORKSPACE_ID',
  'SHOW_JOIN_DIALOGUE',
  'WORKSPACE_STATUS_FLAG',
  'BROWSE_WORKSPACE_SUCCESSFUL',
  'REQUEST_TO_JOIN_WORKSPACE_FAILURE',
  'GET_WORKSPACE_BOARDS_SUCCESS',
  'GET_SPECIFIC_BOARD_SUCCESS',
  'WS_SHOW_LOADER',
  'ACCEPT_TO_JOIN_WORKSPACE_FAILURE',
  'WS_NAME_STATUS',
  'EDIT_TABLE_ROW_SUCCESS',
  'ACTIVE_WS_MEMBERS',
  'ACTIVE_WS_MEMBERS_MESSAGE',
  'GET_BN_AVAILABILITY_SUCCESS',
  'GET_BN_AVAILABILITY_FAILURE',
  'RENAME_BOARD_SUCCESS',
  'CHANGE_WS_VIEW',
  'EDIT_WORKSPACE_SUCCESS',
  'GET_ALL_ROLES_SUCCESS',
  'GET_RECENT_WS_SUCCESSFUL',
  'BROWSE_WORKSPACE_FAILURE',
  'STAR_WORKSPACE_SUCCESS',
  'STAR_WORKSPACE_FAIL',
  'SORT_WORKSPACE_SUCCESS',
  'REQUEST_TO_JOIN_WORKSPACE_SUCCESSFUL',
  'EDIT_BOARD_SUCCESS',
  'EDIT_BOARD_FAILURE',
);
const types = workspaceActionTypes;

type Callback = (...answer: any[]) => void;
type BoardOf = {wsId: string; boardId: string};
type TableRow = {boardId: string; tableId: string; rowId: string};

/** How the list of a workspace's members tells that it failed. */
export const MEMBERS_FAILED = 'Network Error...';

export const workspaceActions = {
  getWorkSpaceList: (payload?: any) => ({type: types.GET_WORKSPACE_LIST, payload}),
  getWsListLayout: (payload?: any) => ({type: types.GET_WS_LIST_LAYOUT, payload}),
  getWorkspace: (
    _params: {wId: string},
    onResolve: (isFound: boolean, workspace?: any) => void = nothing,
  ) => ({type: types.GET_WORKSPACE, _params, onResolve}),
  createWorkspace: (payload: any, onSuccessCB: Callback = nothing, onFailureCB: Callback = nothing) => ({
    type: types.CREATE_WORKSPACE,
    payload,
    onSuccessCB,
    onFailureCB,
  }),
  resetWsStatus: (_ignored?: any) => ({type: types.CREATE_WORKSPACE_STATUS, payload: false}),
  checkWSAvailability: (
    payload: string,
    onSuccessCB: Callback = nothing,
    onFailureCB: Callback = nothing,
  ) => ({type: types.CHECK_NAME_AVAILABILITY, payload, onSuccessCB, onFailureCB}),
  clearWSAvailability: () => ({type: types.WS_NAME_STATUS, payload: ''}),
  /** Tells at its end whether the server took the change, and else its answer. A newer edit of the same ends the telling. */
  editWorkspace: (
    wsId: string,
    payload: any,
    onEnd: (isSaved: boolean, failure?: any) => void = nothing,
  ) => ({type: types.EDIT_WORKSPACE, payload, wsId, onEnd}),
  updateWorkspace: (payload: any) => ({type: types.UPDATE_WORKSPACE, payload}),
  addBoards: (payload: {id: string}) => ({type: types.ADD_BOARDS, payload}),
  deleteWS: (payload: string) => ({type: types.DELETE_WS, payload}),
  deleteWorkspace: (_params: {wsId: string}, statusCB: Callback = nothing) => ({
    type: types.DELETE_WORKSSPACE,
    _params,
    statusCB,
  }),
  /** Removes only the local copy. */
  deleteWorkspaceDB: (wsId: string) => ({type: types.DELETE_WORKSSPACE_DB, wsId}),
  setActiveWsId: (payload?: string) => ({type: types.SET_ACTIVE_WORKSPACE_ID, payload}),
  showJoinDialogue: (payload: boolean) => ({type: types.SHOW_JOIN_DIALOGUE, payload}),
  changeView: (payload: string) => ({type: types.CHANGE_WS_VIEW, payload}),

  starWorkspace: (payload: {wsId: string; value: any}) => ({type: types.STAR_WORKSPACE, payload}),
  sortWorkspaces: (payload: {order: any}) => ({type: types.SORT_WORKSPACE, payload}),
  sortStarred: (payload: {order: any}) => ({type: types.SORT_STARRED, payload}),
  starAndSortWorkspace: (payload: {wsId: string; value: any; order: any}) => ({
    type: types.STAR_AND_SORT_WORKSPACE,
    payload,
  }),

  getBrowsedWorkspace: (payload: {skip?: number; q?: string}) => ({type: types.BROWSE_WORKSPACE, payload}),
  clearWsData: () => ({type: types.BROWSE_WORKSPACE_SUCCESSFUL, payload: {}}),
  requestToJoinWorkSpace: (payload: {wId: string; [more: string]: any}, onSuccessCB: Callback = nothing) => ({
    type: types.REQUEST_TO_JOIN_WORKSPACE,
    payload,
    onSuccessCB,
  }),
  acceptToJoinWorkSpace: (payload: {wId: string; [more: string]: any}, onSuccessCB: Callback = nothing) => ({
    type: types.ACCEPT_TO_JOIN_WORKSPACE,
    payload,
    onSuccessCB,
  }),
  getRecentWS: (payload?: any) => ({type: types.GET_RECENT_WS, payload}),

  getAllWSMembers: (payload: string) => ({type: types.GET_ACTIVE_WS_MEMBERS, payload}),
  sendWsInvite: (
    payload: {wsId: string; members: any[]},
    onSuccessCB: Callback = nothing,
    onEnd?: OnEnd,
  ) => ({type: types.SEND_WS_INVITE, payload, onSuccessCB, onEnd}),
  requestedMemberAction: (payload: {wsId: string; uId: string; approve: boolean}) => ({
    type: types.REQUESTED_MEMBER_ACTION,
    payload,
  }),
  removeWsMember: ({wsId, userId}: {wsId: string; userId: string}) => ({
    type: types.REMOVE_WS_MEMBER,
    _params: {wsId, userId},
  }),
  getAllRoles: (payload: string) => ({type: types.GET_ALL_ROLES, payload}),
  changeMemberAccess: ({wsId, roleId, memberId}: {wsId: string; roleId: string; memberId: string}) => ({
    type: types.CHANGE_MEMBER_ACCESS,
    payload: {wsId, roleId, memberId},
  }),

  getWSBoards: (payload: string) => ({type: types.GET_WS_BOARDS, payload}),
  getWorkSpaceData: (payload: string) => ({type: types.GET_WORKSPACE_DATA, payload}),
  getSpecificBoardData: (payload: BoardOf) => ({type: types.GET_SPECIFIC_BOARD_DATA, payload}),
  addNewBoard: (payload: {wsId: string; boards: any}) => ({type: types.ADD_NEW_BOARD, payload}),
  editBoard: (payload: BoardOf & {data: any}) => ({type: types.EDIT_BOARD, payload}),
  deleteBoard: (payload: BoardOf) => ({type: types.DELETE_BOARD, payload}),
  cbnAvailability: (payload: {wsId: string; name: string}) => ({type: types.GET_BN_AVAILABILITY, payload}),
  changeBoardLinkScope: (payload: BoardOf & {data: {scope: string}; link: any}) => ({
    type: types.CHANGE_BOARD_LINK_SCOPE,
    payload,
  }),

  getTableDetail: (payload: TableRow, onSuccess: Callback = nothing) => ({
    type: types.GET_WORKSPACE_TABLE_DETAIL,
    payload,
    onSuccess,
  }),
  getTableHeaderDetail: (payload: Omit<TableRow, 'rowId'>, onSuccess: Callback = nothing) => ({
    type: types.GET_TABLE_HEADER_DETAIL,
    payload,
    onSuccess,
  }),
  editTableRow: (payload: {params: TableRow; data: any}, onSuccess: Callback = nothing) => ({
    type: types.EDIT_TABLE_ROW,
    payload,
    onSuccess,
  }),
};
