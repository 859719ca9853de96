import type {EventCode} from '../src/native/lib/eventCodes';
import {tellBoard, tellLeft, tellWorkspace} from './events';
import {isWorkspaceMember, isOpenToWorkspace} from './organisation/organisation';
import type {Board, Share, Workspace, WorkspaceStatus} from './organisation/types';
import type {World} from './world';

/**
 * Joining and leaving workspaces and boards. Whoever joins a workspace also joins the boards that are open to
 * all its members.
 */

/**
 * Gives a user a status in the workspace. A member is also added to the boards that are open to the whole
 * workspace.
 */
export function enterWorkspace(world: World, workspace: Workspace, userId: string, status: WorkspaceStatus) {
  workspace.members.set(userId, status);
  for (const board of world.organisation.boards.values()) {
    if (board.wsId === workspace.id) addMembersAndTell(world, board, [userId]);
  }
}

/**
 * Tells the members that the workspace has changed. `about` is the id of one more user to tell, such as a new
 * member.
 */
export function workspaceChanged(world: World, workspace: Workspace, t: EventCode = 'wu', about?: string) {
  workspace.changedAt = world.organisation.now();
  const audience = [...workspace.members.keys()].filter(id => isWorkspaceMember(workspace, id));
  tellWorkspace(world, workspace, t, about ? [...audience, about] : audience);
}

function addMembersAndTell(world: World, board: Board, userIds?: string[]) {
  if (!world.organisation.addWorkspaceMembers(board, userIds)) return;
  world.organisation.touch(board);
  tellBoard(world, board, 'bam');
}

/**
 * Removes a user from the workspace, and from boards to which the user had access only as a member of this
 * workspace. Returns false if the user wasn't in the workspace.
 */
export function leaveWorkspace(world: World, workspace: Workspace, userId: string): boolean {
  if (!workspace.members.delete(userId)) return false;
  for (const board of [...world.organisation.boards.values()]) {
    const isGuest = board.wsId === workspace.id && board.members.get(userId)?.isThroughWorkspace;
    if (isGuest) removeFromBoard(world, board, [userId]);
  }
  return true;
}

export function shareWithWorkspace(world: World, board: Board, share: Share) {
  const wasOpen = isOpenToWorkspace(board);
  board.allPWSMembers = share;
  const guests = [...board.members].filter(([, {isThroughWorkspace}]) => isThroughWorkspace);
  if (!isOpenToWorkspace(board))
    removeFromBoard(
      world,
      board,
      guests.map(([userId]) => userId),
    );
  else if (!wasOpen) addMembersAndTell(world, board);
  else for (const [, membership] of guests) membership.access = share.access;
}

export function removeFromBoard(world: World, board: Board, userIds: string[]) {
  const {organisation} = world;
  const {ownerId} = board;
  if (!userIds.length) return;
  for (const userId of userIds) {
    board.members.delete(userId);
    board.membersChangedAt = organisation.now();
    if (board.ownerId === userId) handOver(board);
    tellLeft(world, board, userId);
  }
  if (board.ownerId !== ownerId) tellBoard(world, board, 'baa');
  organisation.touch(board);
  organisation.removed.push({boardId: board.id, userIds, at: organisation.now()});
  if (!board.members.size) organisation.removeBoard(board);
}

/** Sets a new `ownerId`: another member with an owner's rights, or else the one who joined first. */
function handOver(board: Board) {
  const left = [...board.members];
  const next = left.find(([, {access}]) => access === 50) ?? left[0];
  if (!next) return;
  next[1].access = 50;
  next[1].isThroughWorkspace = false;
  board.ownerId = next[0];
}
