import type {EventCode} from '../src/native/lib/eventCodes';
import {tellBoard, tellLeft, tellWorkspace} from './events';
import {isWorkspaceMember, mayComeIn} from './organisation/organisation';
import type {Board, Share, Workspace, WorkspaceStatus} from './organisation/types';
import type {World} from './world';

/** Coming and going. Who comes into a workspace comes into the boards that are open to all of it, too. */

/** Somebody's standing in a workspace begins. */
export function enterWorkspace(world: World, workspace: Workspace, userId: string, status: WorkspaceStatus) {
  workspace.members.set(userId, status);
  for (const board of world.organisation.boards.values()) {
    if (board.wsId === workspace.id) takeIn(world, board, [userId]);
  }
}

/** Tells its members, and perhaps somebody else whom it concerns. */
export function workspaceChanged(world: World, workspace: Workspace, t: EventCode = 'wu', about?: string) {
  workspace.changedAt = world.organisation.now();
  const audience = [...workspace.members.keys()].filter(id => isWorkspaceMember(workspace, id));
  tellWorkspace(world, workspace, t, about ? [...audience, about] : audience);
}

function takeIn(world: World, board: Board, userIds?: string[]) {
  if (!world.organisation.takeIn(board, userIds)) return;
  world.organisation.touch(board);
  tellBoard(world, board, 'bam');
}

/** Whoever was in a board for the workspace's sake leaves it with the workspace. */
export function leaveWorkspace(world: World, workspace: Workspace, userId: string): boolean {
  if (!workspace.members.delete(userId)) return false;
  for (const board of [...world.organisation.boards.values()]) {
    const isGuest = board.wsId === workspace.id && board.members.get(userId)?.isThroughWorkspace;
    if (isGuest) removeFromBoard(world, board, [userId]);
  }
  return true;
}

/** Changes what everyone in the workspace may do in a board. */
export function shareWithWorkspace(world: World, board: Board, share: Share) {
  const wasOpen = mayComeIn(board);
  board.allPWSMembers = share;
  const guests = [...board.members].filter(([, {isThroughWorkspace}]) => isThroughWorkspace);
  if (!mayComeIn(board))
    removeFromBoard(
      world,
      board,
      guests.map(([userId]) => userId),
    );
  else if (!wasOpen) takeIn(world, board);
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

/** The one who is there longest owns it next, unless somebody else does already. */
function handOver(board: Board) {
  const left = [...board.members];
  const next = left.find(([, {access}]) => access === 50) ?? left[0];
  if (!next) return;
  next[1].access = 50;
  next[1].isThroughWorkspace = false;
  board.ownerId = next[0];
}
