import {addToOfflineQueue, removeFromOfflineQueue} from './actions/offline';
import {profileActions} from './actions/profile';
import {vantuActions} from './actions/notifications';
import {workspaceActions} from './actions/workspaces';
import type {AppAction} from './reducer';
import {rootReducer, type RootState} from './rootReducer';

const answer = (type: string, payload?: any, more = {}): AppAction => ({type, payload, ...more});
const after = (actions: AppAction[]) =>
  actions.reduce<RootState | undefined>(rootReducer, undefined) as RootState;

const page = (is_append: boolean, ids: string[], invitedCount: number) =>
  answer('BROWSE_WORKSPACE_SUCCESSFUL', {is_append, ws: ids.map(id => ({id})), invitedCount});

test.each<[string, AppAction[], {[S in keyof RootState]?: any}]>([
  [
    'further pages of workspaces are added to the first one',
    [page(false, ['a', 'b'], 1), page(true, ['c'], 2)],
    {workspace: {browsedWorkspace: {ws: [{id: 'a'}, {id: 'b'}, {id: 'c'}], invitedCount: 2}}},
  ],
  [
    'after `clearWsData`, a page of workspaces replaces the earlier ones',
    [page(false, ['a'], 1), workspaceActions.clearWsData(), page(true, ['c'], 2)],
    {workspace: {browsedWorkspace: {ws: [{id: 'c'}]}}},
  ],
  [
    'the assistant clears a message after reading it',
    [vantuActions.sendZolvaBotMessage({text: 'Hi'}), vantuActions.sendZolvaBotMessage()],
    {vantuNotifications: {zolva_bot_msz: undefined}},
  ],
  [
    'actions queued on demand are stored by type, apart from the other queued actions',
    [
      addToOfflineQueue({offlineId: 1, action: {type: 'A'}}),
      addToOfflineQueue({offlineId: 2, action: {type: 'A'}}, true),
      addToOfflineQueue({offlineId: 3, action: {type: 'A'}}, true),
      removeFromOfflineQueue(2, true, 'A'),
      removeFromOfflineQueue(3),
    ],
    {
      offline: {
        actionQueue: [{offlineId: 1, action: {type: 'A'}}],
        onDemandActionQueue: {A: [{offlineId: 3, action: {type: 'A'}}]},
      },
    },
  ],
])('%s', (_, actions, expected) => {
  expect(after(actions)).toMatchObject(expected);
});

test('`REDUX_FLUSH` empties the chat list and keeps the chosen people', () => {
  const state = after([
    answer('SELECTED_CONTACT_LIST_SUCCESSFUL', [{id: 'ada'}]),
    answer('SET_TOPIC_NAME', 'Lunch'),
    answer('UNIVERSAL_SEARCH_SUCCESSFUL', {messages: []}),
    profileActions.reduxFlush(),
  ]);
  expect(state.messageThreadList).toEqual(after([answer('none')]).messageThreadList);
  expect(state.createMessage).toMatchObject({contactData: [{id: 'ada'}], topicName: 'Lunch'});
});
