import {getUserId} from './currentUser';

/** The server's numbers for a member's access to a room. */
export const AccessLevel = {
  NO_ACCESS: 10,
  COMMENT: 20,
  POST: 25,
  EDIT: 30,
  FULL: 40,
  OWNER: 50,
} as const;

interface GroupAccess {
  enable?: boolean;
  access?: number;
}

export interface RoomAccess {
  access?: number | null;
  /** The access of everybody in the room's workspace. */
  allPWSMembers?: GroupAccess | null;
  /** The access of everybody in the room's parent board. */
  allPBMembers?: GroupAccess | null;
}

/** Returns the access that a person has to a room without being a member of it. */
export const accessAsGuest = ({allPWSMembers, allPBMembers}: RoomAccess): number =>
  [allPWSMembers, allPBMembers].find(group => group?.enable)?.access ?? AccessLevel.NO_ACCESS;

function groupRights(access: number, group: GroupAccess | null | undefined) {
  if (access === AccessLevel.OWNER) return {canSee: true, canEdit: true};
  if (!group?.enable) return {canSee: false, canEdit: false};
  const groupAccess = group.access ?? 0;
  return {
    canSee: access >= AccessLevel.FULL || groupAccess > 0,
    canEdit: access >= AccessLevel.FULL || groupAccess >= AccessLevel.FULL,
  };
}

/** Returns the signed-in user's rights in a room. */
export function discussionsACL(room?: RoomAccess | null) {
  const access = room?.access ?? 0;
  const isOwner = access === AccessLevel.OWNER;
  const hasFullAccess = access >= AccessLevel.FULL;
  const canPost = access >= AccessLevel.POST;
  const workspace = groupRights(access, room?.allPWSMembers);
  const board = groupRights(access, room?.allPBMembers);
  return {
    canSendPost: canPost,
    canAddMember: hasFullAccess,
    canEditDescription: hasFullAccess,
    canEditName: hasFullAccess,
    canEditBoardLogo: hasFullAccess,
    canSeePostViaEmail: access > AccessLevel.FULL,
    canToggleAllMembers: isOwner,
    canCopyPostViaEmail: canPost,
    canEditPostViaEmail: isOwner,
    canDeleteBoard: isOwner,
    canSeeWorkspaceLevelAccess: workspace.canSee,
    canSeeBoardLevelAccess: board.canSee,
    canEditWorkspaceLevelAccess: workspace.canEdit,
    canEditBoardLevelAccess: board.canEdit,
    canEditUserAccessRight: hasFullAccess,
    canRemoveMember: hasFullAccess,
    canEditAccessLink: hasFullAccess,
    canEditButNotShareDocument: access >= AccessLevel.EDIT,
    canCopyAccessLink: true,
    wsMemberCanAddPost: canPost,
    isOwner,
  };
}

interface Holders {
  all?: boolean;
  members?: string[];
}

export interface WorkspaceAccess {
  userStatus?: string | null;
  settings?: {whoCanInviteUsers?: Holders; whoCanCreateBoard?: Holders} | null;
}

const IN_WORKSPACE = ['member', 'wsadmin', 'wsowner', 'guest'];

/** Whether the user belongs to a workspace. False if they are only invited or have asked to join. */
export const isInWorkspace = ({userStatus}: WorkspaceAccess) => IN_WORKSPACE.includes(userStatus ?? '');

/** Returns a user's rights in a workspace. The default is the signed-in user. */
export function workspaceACL(workspace?: WorkspaceAccess | null, userId = getUserId()) {
  const isOwner = workspace?.userStatus === 'wsowner';
  const isAdmin = workspace?.userStatus === 'wsadmin';
  const {whoCanInviteUsers: invite, whoCanCreateBoard: create} = workspace?.settings ?? {};
  const isListed = (holders?: Holders) => !!userId && !!holders?.members?.includes(userId);
  return {
    editWsName: isOwner,
    editWsDescription: isOwner,
    editWsPic: isOwner,
    canDeleteWs: isOwner,
    viewMembers: true,
    removeMembers: isOwner,
    inviteMembers: isOwner || !!invite?.all || isListed(invite),
    copyLink: true,
    changeAccessLevel: isOwner || (isAdmin && !!invite?.all) || isListed(invite),
    changeSettings: isOwner,
    canCreateBoard: !!create?.all || isListed(create) || isOwner || isAdmin,
  };
}
