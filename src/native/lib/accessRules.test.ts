import {discussionsACL, workspaceACL, type RoomAccess, type WorkspaceAccess} from './accessRules';

const granted = (rights: Record<string, boolean>) => Object.keys(rights).filter(right => rights[right]);

const always = ['canCopyAccessLink'];
const post = ['canSendPost', 'canCopyPostViaEmail', 'wsMemberCanAddPost', ...always];
const edit = ['canEditButNotShareDocument', ...post];
const full = [
  'canAddMember',
  'canEditDescription',
  'canEditName',
  'canEditBoardLogo',
  'canEditUserAccessRight',
  'canRemoveMember',
  'canEditAccessLink',
  ...edit,
];
const seeWorkspace = 'canSeeWorkspaceLevelAccess';
const editWorkspace = 'canEditWorkspaceLevelAccess';

test.each<[RoomAccess | undefined, string[]]>([
  [undefined, always],
  [{access: 20}, always],
  [{access: 25}, post],
  [{access: 30}, edit],
  [{access: 40, allPBMembers: {enable: false, access: 40}}, full],
  [{access: 40, allPWSMembers: {enable: true, access: 0}}, [...full, seeWorkspace, editWorkspace]],
  [{access: 25, allPWSMembers: {enable: true, access: 20}}, [...post, seeWorkspace]],
  [{access: 20, allPWSMembers: {enable: true, access: 40}}, [...always, seeWorkspace, editWorkspace]],
  [{access: 50}, Object.keys(discussionsACL())],
])("the user's rights in a room with %j", (room, rights) => {
  expect(granted(discussionsACL(room)).sort()).toEqual([...rights].sort());
});

const member = ['viewMembers', 'copyLink'];
const listed = {whoCanInviteUsers: {members: ['me']}};
const open = {whoCanInviteUsers: {all: true}, whoCanCreateBoard: {members: ['other']}};

test.each<[WorkspaceAccess | undefined, string[]]>([
  [undefined, member],
  [{userStatus: 'wsadmin'}, [...member, 'canCreateBoard']],
  [
    {userStatus: 'wsadmin', settings: open},
    [...member, 'canCreateBoard', 'inviteMembers', 'changeAccessLevel'],
  ],
  [{settings: open}, [...member, 'inviteMembers']],
  [{settings: listed}, [...member, 'inviteMembers', 'changeAccessLevel']],
  [{userStatus: 'wsowner'}, Object.keys(workspaceACL())],
])("the user's rights in a workspace with %j", (workspace, rights) => {
  expect(granted(workspaceACL(workspace, 'me')).sort()).toEqual([...rights].sort());
});
