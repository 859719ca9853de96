import {databaseManager} from '@/database';
import {BoardsDao, workspaceOps} from '@/database/operations';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showToast} from '@/lib/toast';
import {openLink} from '@/platform/links';
import {threadActions} from '@/store/actions/threadList';
import {workspaceActions} from '@/store/actions/workspace';
import {dispatch} from '@/store/storeRef';
import type {UnfurlData} from './unfurl';

const FORBIDDEN = 403;

export const tellNoAccess = () => showToast("You don't have access to this object.");

/** Opens the stored room with this server id; one that is open already takes the new time stamp as a call to redraw. */
export async function openBoardDiscussion(id: string): Promise<boolean> {
  const board = await BoardsDao.getSingleBoard(id);
  if (board) navigate(ROUTE_NAMES.DISCUSSION, {board, rerender: true, timeStamp: Date.now()});
  return !!board;
}

async function openRoom(boardId: string) {
  if (await openBoardDiscussion(boardId)) return;
  dispatch(
    threadActions.resolveNotification({boardId}, (status, answer) => {
      if (status === 'SUCCESS') void openBoardDiscussion(boardId);
      else if (answer?.status === FORBIDDEN) tellNoAccess();
    }),
  );
}

async function openWorkspace(wId: string) {
  const open = () => {
    dispatch(workspaceActions.setActiveWsId(wId));
    navigate(ROUTE_NAMES.DISCUSSION_ROOMS);
  };
  const isStored = await workspaceOps.getWorkspacePromisified(wId).catch(() => undefined);
  if (isStored) open();
  else dispatch(workspaceActions.getWorkspace({wId}, (isFound: boolean) => isFound && open()));
}

/** Opens the object that an internal link leads to, as the server describes it. */
export function openBoardType({board, ws, context}: UnfurlData) {
  if (!databaseManager.active) return;
  if (!board) {
    if (ws && context?.resourceId && context.resourceType === 'ws') void openWorkspace(context.resourceId);
    return;
  }
  const {wsId, id, rows, name, type, payload} = board;
  switch (type) {
    case 'embeddedweb':
      void openLink(payload?.url);
      break;
    case 'document':
    case 'table':
      navigate(ROUTE_NAMES.DISCUSSION_WEBVIEW, {board: {wsId, _id: id, id, rows, name, type, payload}});
      break;
    case 'discussion':
      void openRoom(id);
  }
}
