import {combineReducers} from 'redux';
import {STORE_RESET, type AppAction} from './reducer';
import {auth} from './slices/auth';
import {bottomTab} from './slices/bottomTab';
import {common} from './slices/common';
import {home} from './slices/home';
import {language} from './slices/language';
import {login} from './slices/login';
import {native} from './slices/native';
import {notification} from './slices/notification';
import {offline} from './slices/offline';
import {sync} from './slices/sync';
import {userLogStatus} from './slices/userLogStatus';

/** Holds the place of a slice that is still to come. */
const toCome = (state: any = {}) => state;

const slices = combineReducers({
  createMessage: toCome,
  home,
  login,
  language,
  auth,
  userLogStatus,
  offline,
  messageThreadList: toCome,
  preview: toCome,
  notification,
  starredMessage: toCome,
  workspace: toCome,
  editor: toCome,
  bottomTab,
  groupIconUpdate: toCome,
  common,
  discussion: toCome,
  native,
  messageBoards: toCome,
  meetingsReducer: toCome,
  knowledge: toCome,
  vantuNotifications: toCome,
  sync,
});

export type RootState = ReturnType<typeof slices>;

/** The slices that outlive `REDUX_FLUSH` but must not reach the next person who signs in. */
const PERSONAL = [
  'createMessage',
  'notification',
  'starredMessage',
  'groupIconUpdate',
  'common',
  'discussion',
  'native',
  'messageBoards',
  'meetingsReducer',
  'knowledge',
  'vantuNotifications',
  'sync',
] as const satisfies (keyof RootState)[];

export function rootReducer(state: Partial<RootState> | undefined, action: AppAction): RootState {
  if (action.type !== STORE_RESET) return slices(state as RootState, action);
  const kept = {...state};
  for (const key of PERSONAL) delete kept[key];
  return slices(kept as RootState, action);
}
