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
    'further pages of workspaces follow the first',
    [page(false, ['a', 'b'], 1), page(true, ['c'], 2)],
    {workspace: {browsedWorkspace: {ws: [{id: 'a'}, {id: 'b'}, {id: 'c'}], invitedCount: 2}}},
  ],
  [
    'a page after leaving the browser stands alone',
    [page(false, ['a'], 1), workspaceActions.clearWsData(), page(true, ['c'], 2)],
    {workspace: {browsedWorkspace: {ws: [{id: 'c'}]}}},
  ],
  [
    'the assistant takes back what was handed to it',
    [vantuActions.sendZolvaBotMessage({text: 'Hi'}), vantuActions.sendZolvaBotMessage()],
    {vantuNotifications: {zolva_bot_msz: undefined}},
  ],
  [
    'what waits on demand is kept by its type, apart from what goes out by itself',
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

test('a flush empties the chats and keeps the people picked', () => {
  const state = after([
    answer('SELECTED_CONTACT_LIST_SUCCESSFUL', [{id: 'ada'}]),
    answer('SET_TOPIC_NAME', 'Lunch'),
    answer('UNIVERSAL_SEARCH_SUCCESSFUL', {messages: []}),
    profileActions.reduxFlush(),
  ]);
  expect(state.messageThreadList).toEqual(after([answer('none')]).messageThreadList);
  expect(state.createMessage).toMatchObject({contactData: [{id: 'ada'}], topicName: 'Lunch'});
});
