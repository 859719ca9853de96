import {syncWithServer} from '@/store/sync/syncWithServer';
import {authSaga} from './account';
import {createMessageSaga} from './contacts';
import {homeSaga} from './home';
import {knowledgeSaga} from './knowledge';
import {meetingSaga} from './meetings';
import {createMessageBoardsSaga} from './messageBoards';
import {NotificationSaga} from './notification';
import {MessagePreviewSaga} from './preview';
import {pre_loginSaga} from './preLogin';
import {discussionRootSaga} from './rooms';
import {getThreadListSaga} from './threadList';
import {vantuNotificationsSaga} from './vantuNotifications';
import {workspaceSaga} from './workspaces';

export type Watcher = () => Generator<any, any, any>;

/**
 * One watcher for each feature, in the order they see an action. Build them with `takeLatest` and
 * `takeEvery` of '@/store/effects', which keep a handler's error from ending the watcher.
 */
export const watchers: Watcher[] = [
  homeSaga,
  syncWithServer,
  authSaga,
  createMessageSaga,
  getThreadListSaga,
  MessagePreviewSaga,
  NotificationSaga,
  workspaceSaga,
  discussionRootSaga,
  meetingSaga,
  knowledgeSaga,
  createMessageBoardsSaga,
  vantuNotificationsSaga,
  pre_loginSaga,
];
