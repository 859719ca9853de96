import {profileActionTypes} from '../actions/profile';
import {workspaceActionTypes as types} from '../actions/workspace';
import {createReducer, keepPayload} from '../reducer';

export type WorkspaceGroup = {title: string; id: string; data: Record<string, true>};
/** A part of the workspace list: its entries are ids, or records of workspaces or boards. */
export type WorkspaceSection = {title: string; data: any[]; groups: WorkspaceGroup[]};

export type WorkspaceState = {
  showJoin: boolean;
  workspacelist: {ws: any[]; starredObjects: any[]; isInitialLoaded: boolean; [field: string]: any};
  /** The workspaces offered for joining, all pages so far. */
  browsedWorkspace: {
    ws?: any[];
    invitedCount?: number;
    isFirstTimeLoaded?: boolean;
    hasFailed?: boolean;
    is_append?: boolean;
    [field: string]: any;
  };
  showLoader: boolean;
  wsView: string;
  wsMemberRoles?: {roleId: string; role: string; roleName: 'Admin' | 'Member'}[];
  activeWsId?: string;
  /** A creation that failed half-way keeps what the server has made by then, and from which wish. */
  createWsStatus?: 'creating' | {status: 'failed'; error?: string; made?: {id: string; wish: any}} | false;
  sectionListLayout?: WorkspaceSection[];
  /** The groups of the "Workspaces" section, by id. */
  sections?: {groups?: Record<string, {name: string; so: any[]}>};
  /** How the last sorting or change of boards went: empty while it runs. */
  wsStatusFlag?: '' | 'sortingDone' | 'starred' | 'boardAdded' | 'boardDeleted';
  nameAvailability?: {status: string; [field: string]: any} | '';
  isAvailableBN?: any;
  bnRenamed?: '' | 'boardEdited';
  wsBoards?: any;
  activeWorkspaceBoards?: {boards?: {boardId: string; [field: string]: any}[]; [field: string]: any};
  /** Of the workspace `wsId`; owners come first. */
  activeWsMembers?: {wsId?: string; members?: any[]; [field: string]: any};
  activeWsMembersMessageLoad?: {message: string; loader: boolean};
  editRowSuccess?: any;
  recentWsAndMembers?: {recents?: {workspaces?: any[]; contacts?: any[]}};
};

const initial = (): WorkspaceState => ({
  showJoin: false,
  workspacelist: {ws: [], starredObjects: [], isInitialLoaded: true},
  browsedWorkspace: {ws: [], isFirstTimeLoaded: true},
  showLoader: false,
  wsView: 'tab',
  wsMemberRoles: [],
});

export const workspace = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.GET_WORKSPACE_LIST_SUCCESSFUL]: (state, {payload}) => ({
    ...state,
    workspacelist: {...payload, isInitialLoaded: false},
  }),
  [types.GET_WORKSPACE_LIST_FAILURE]: state => ({
    ...state,
    workspacelist: {...state.workspacelist, isInitialLoaded: false},
  }),
  [types.WS_LIST_LAYOUT]: (state, {payload: {modifiedLayout, layout}}) => ({
    ...state,
    sectionListLayout: modifiedLayout,
    sections: {groups: layout?.teamWS?.groups},
  }),
  [types.CREATE_WORKSPACE_STATUS]: keepPayload('createWsStatus'),
  // The roles have other ids in every workspace.
  [types.SET_ACTIVE_WORKSPACE_ID]: (state, {payload}) => ({
    ...state,
    activeWsId: payload,
    wsMemberRoles: payload === state.activeWsId ? state.wsMemberRoles : [],
  }),
  [types.SHOW_JOIN_DIALOGUE]: keepPayload('showJoin'),
  [types.WORKSPACE_STATUS_FLAG]: keepPayload('wsStatusFlag'),
  [types.BROWSE_WORKSPACE_SUCCESSFUL]: (state, {payload}) => {
    if (!payload.is_append) return {...state, browsedWorkspace: {...payload}};
    const known = state.browsedWorkspace.ws ?? [];
    const ids = new Set(known.map(({id}) => id));
    const ws = [...known, ...(payload.ws ?? []).filter(({id}: {id: string}) => !ids.has(id))];
    return {...state, browsedWorkspace: {...payload, ws}};
  },
  [types.BROWSE_WORKSPACE_FAILURE]: state => ({
    ...state,
    browsedWorkspace: {...state.browsedWorkspace, hasFailed: true},
  }),
  [types.GET_WORKSPACE_BOARDS_SUCCESS]: keepPayload('activeWorkspaceBoards'),
  [types.GET_SPECIFIC_BOARD_SUCCESS]: (state, {payload}) => {
    const boards = state.activeWorkspaceBoards?.boards ?? [];
    const index = boards.findIndex(({boardId}) => boardId === payload.boardId);
    if (index < 0) return state;
    return {
      ...state,
      activeWorkspaceBoards: {
        ...state.activeWorkspaceBoards,
        boards: boards.map((board, at) => (at === index ? payload : board)),
      },
    };
  },
  [types.GET_WS_BOARDS_SUCCESS]: keepPayload('wsBoards'),
  [types.WS_SHOW_LOADER]: keepPayload('showLoader'),
  [types.WS_NAME_STATUS]: keepPayload('nameAvailability'),
  [types.GET_BN_AVAILABILITY_SUCCESS]: keepPayload('isAvailableBN'),
  [types.RENAME_BOARD_SUCCESS]: keepPayload('bnRenamed'),
  [types.EDIT_TABLE_ROW_SUCCESS]: keepPayload('editRowSuccess'),
  [types.ACTIVE_WS_MEMBERS]: keepPayload('activeWsMembers'),
  [types.ACTIVE_WS_MEMBERS_MESSAGE]: keepPayload('activeWsMembersMessageLoad'),
  [types.CHANGE_WS_VIEW]: keepPayload('wsView'),
  [types.GET_ALL_ROLES_SUCCESS]: (state, {payload}) => ({
    ...state,
    wsMemberRoles: payload?.teamRoles?.map((entry: any) => ({
      ...entry,
      roleName: entry.role === 'wsadmin' ? 'Admin' : 'Member',
    })),
  }),
  [types.GET_RECENT_WS_SUCCESSFUL]: keepPayload('recentWsAndMembers'),
});
