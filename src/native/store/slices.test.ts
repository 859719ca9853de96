import {createMessageActions} from './actions/createMessage';
import {profileActions} from './actions/profile';
import {vantuActions} from './actions/vantuNotifications';
import {workspaceActions} from './actions/workspace';
import type {AppAction} from './reducer';
import {rootReducer, type RootState} from './rootReducer';

const answer = (type: string, payload?: any, more = {}): AppAction => ({type, payload, ...more});
const after = (actions: AppAction[]) =>
  actions.reduce<RootState | undefined>(rootReducer, undefined) as RootState;

const page = (is_append: boolean, ids: string[], invitedCount: number) =>
  answer('BROWSE_WORKSPACE_SUCCESSFUL', {is_append, ws: ids.map(id => ({id})), invitedCount});
const rooms = answer('GET_DISCUSSIONS_SUCCESSFUL', {
  wsId: 'w1',
  boards: [{id: 'r1', members: [{id: 'ada', access: 1}]}, {id: 'r2'}],
});
const posts = answer('CREATE_POST_SUCCESSFUL', [
  {postId: 'p1', author: 'ada', comments: [{postId: 'c1', currentReaction: 'sad'}, {postId: 'c2'}]},
  {postId: 'p2'},
]);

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
    'a board of a workspace is replaced in its place',
    [
      answer('GET_WORKSPACE_BOARDS_SUCCESS', {boards: [{boardId: 'a'}, {boardId: 'b', old: true}]}),
      answer('GET_SPECIFIC_BOARD_SUCCESS', {boardId: 'b', name: 'Plans'}),
      answer('GET_SPECIFIC_BOARD_SUCCESS', {boardId: 'unknown'}),
    ],
    {workspace: {activeWorkspaceBoards: {boards: [{boardId: 'a'}, {boardId: 'b', name: 'Plans'}]}}},
  ],
  [
    'a message sent takes its place by time',
    [
      answer('SET_THREAD_MESSAGE_SUCCESSFUL', [{sentOn: '2026-01-03'}, {sentOn: '2026-01-01'}]),
      answer('SEND_MESSAGE_TO_THREAD_SUCCESS', {message: {sentOn: '2026-01-02'}}),
      answer('SEND_MESSAGE_TO_THREAD_SUCCESS', {}),
    ],
    {
      messageThreadList: {
        boardMessages: [{sentOn: '2026-01-03'}, {sentOn: '2026-01-02'}, {sentOn: '2026-01-01'}],
      },
    },
  ],
  [
    'going to a message forgets the one before',
    [
      answer('SET_MESSAGE_ID_SUCCESSFUL', {first: {messageId: 'm1'}, last: {messageId: 'm2'}}),
      answer('GET_GO_TO_MESSAGE_SUCCESSFUL', {messages: []}, {gotoMessageId: 'm3'}),
    ],
    {messageThreadList: {messageId: '', gotoMessageId: 'm3'}},
  ],
  [
    'the selected room is found in the list',
    [rooms, answer('ACTIVE_DISCUSSION_SUCCESSFUL', {boardId: 'r2'})],
    {discussion: {activeWsId: 'w1', activeDiscId: 'r2', activeDiscIndex: 1}},
  ],
  [
    'a change of access reaches the room and the open members list',
    [
      rooms,
      answer('GET_MEMBERS_SUCCESSFUL', {boardId: 'r1', boardMembers: {members: [{id: 'ada'}, {id: 'bob'}]}}),
      answer('ADD_MEMBER_ACCESS_SUCCESSFUL', {userId: 'ada'}, {boardId: 'r1', accessVal: {access: 3}}),
    ],
    {
      discussion: {
        allDiscussions: {boards: [{members: [{id: 'ada', access: 3}]}, {id: 'r2'}]},
        boardMembers: {members: [{id: 'ada', access: 3}, {id: 'bob'}]},
        boardMembersOf: 'r1',
      },
    },
  ],
  [
    'an edited post keeps its author; only a later change marks it',
    [
      posts,
      answer('EDIT_POST_SUCCESSFUL', {postId: 'p1', author: 'x', createdOn: 1, lastModified: 2}),
      answer('EDIT_POST_SUCCESSFUL', {postId: 'p2', createdOn: 1, lastModified: 1}),
    ],
    {discussion: {allPosts: {posts: [{author: 'ada', edited: true}, {postId: 'p2'}]}, edited: true}},
  ],
  [
    'a withdrawn reaction leaves its comment',
    [
      posts,
      answer('REACT_COMMENT_SUCCESSFUL', {pId: 'p1', cId: 'c1', comment: [{postId: 'c1', likeCount: 0}]}),
    ],
    {
      discussion: {
        allPosts: {posts: [{comments: [{postId: 'c1', likeCount: 0}, {postId: 'c2'}]}, {postId: 'p2'}]},
      },
    },
  ],
  [
    'closing a comment of a document changes that comment alone',
    [
      answer('GET_DOC_COMMENTS_SUCCESSFUL', {total: 2, posts: [{postId: 'a'}, {postId: 'b'}]}),
      answer('RESOLVE_POST_SUCCESSFUL', {_id: 'b', status: 'close'}),
    ],
    {knowledge: {docComments: {total: 2, posts: [{postId: 'a'}, {postId: 'b', status: 'close'}]}}},
  ],
  [
    'a reply goes to the end of its list',
    [
      answer('GET_DOC_REPLY_SUCCESSFUL', {comments: [{postId: 'a'}]}),
      answer('ADD_REPLY_SUCCESSFUL', {postId: 'b', author: 'ada'}),
    ],
    {knowledge: {docCommentReply: {comments: [{postId: 'a'}, {postId: 'b', author: 'ada'}]}}},
  ],
  [
    'the assistant takes back what was handed to it',
    [vantuActions.sendZolvaBotMessage({text: 'Hi'}), vantuActions.sendZolvaBotMessage()],
    {vantuNotifications: {zolva_bot_msz: undefined}},
  ],
])('%s', (_, actions, expected) => {
  expect(after(actions)).toMatchObject(expected);
});

test('a flush empties the chats and keeps the rooms and the people picked', () => {
  const state = after([
    rooms,
    answer('SELECTED_CONTACT_LIST_SUCCESSFUL', [{id: 'ada'}]),
    createMessageActions.setTopicName('Lunch'),
    answer('MessageThreadList_SUCCESSFUL', undefined, {moreThreadsAvailable: true}),
    profileActions.reduxFlush(),
  ]);
  expect(state.messageThreadList).toEqual(after([answer('none')]).messageThreadList);
  expect(state.createMessage).toMatchObject({contactData: [{id: 'ada'}], topicName: 'Lunch'});
  expect(state.discussion).toMatchObject({activeWsId: 'w1'});
});
