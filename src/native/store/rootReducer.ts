import {combineReducers} from 'redux';
import {STORE_RESET, type AppAction} from './reducer';
import {auth} from './slices/auth';
import {bottomTab} from './slices/bottomTab';
import {common} from './slices/common';
import {createMessage} from './slices/createMessage';
import {discussion} from './slices/discussion';
import {editor} from './slices/editor';
import {groupIconUpdate} from './slices/groupIcon';
import {home} from './slices/home';
import {knowledge} from './slices/knowledge';
import {language} from './slices/language';
import {login} from './slices/login';
import {meetingsReducer} from './slices/meetingsReducer';
import {messageBoards} from './slices/messageBoards';
import {messageThreadList} from './slices/messageThreadList';
import {native} from './slices/native';
import {notification} from './slices/notification';
import {offline} from './slices/offline';
import {preview} from './slices/preview';
import {starredMessage} from './slices/starredMessage';
import {sync} from './slices/sync';
import {userLogStatus} from './slices/userLogStatus';
import {vantuNotifications} from './slices/vantuNotifications';
import {workspace} from './slices/workspace';

const slices = combineReducers({
  createMessage,
  home,
  login,
  auth,
  messageThreadList,
  preview,
  notification,
  workspace,
  bottomTab,
  common,
  discussion,
  native,
  messageBoards,
  meetingsReducer,
  knowledge,
  vantuNotifications,
  sync,
  offline,
  language,
  userLogStatus,
  starredMessage,
  editor,
  groupIconUpdate,
});

export type RootState = ReturnType<typeof slices>;

/** The slices that outlive `REDUX_FLUSH` but must not reach the next person who signs in. */
const PERSONAL = [
  'createMessage',
  'notification',
  'common',
  'discussion',
  'native',
  'messageBoards',
  'meetingsReducer',
  'knowledge',
  'vantuNotifications',
  'sync',
  'groupIconUpdate',
  'starredMessage',
] as const satisfies (keyof RootState)[];

export function rootReducer(state: Partial<RootState> | undefined, action: AppAction): RootState {
  if (action.type !== STORE_RESET) return slices(state as RootState, action);
  const kept = {...state};
  for (const key of PERSONAL) delete kept[key];
  return slices(kept as RootState, action);
}
