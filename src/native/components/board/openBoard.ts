import {BoardsDao, workspaceOps} from '@/database/operations';
import {isInWorkspace, type WorkspaceAccess} from '@/lib/accessRules';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showToast} from '@/lib/toast';
import {openLink} from '@/platform/links';
import {threadActions} from '@/store/actions/chats';
import {workspaceActions} from '@/store/actions/workspaces';
import {isFinal} from '@/store/api';
import {dispatch} from '@/store/storeRef';

/** A stored board; for documents, tables and pages the server's own description does as well. */
export interface OpenableBoard {
  id: string;
  type?: string | null;
  payload?: {url?: string} | null;
}

/** Where in the board to go, by the server's ids. Whatever else stands here reaches the screen as a parameter. */
export interface Place {
  messageId?: string;
  /** Null when an event tells of no post. */
  postId?: string | null;
  row?: {pageId?: string; tableId?: string; rowId?: string};
  /** Pages of the web open outside the app. */
  inBrowser?: boolean;
  [parameter: string]: unknown;
}

const CHATS = ['directChat', 'groupChat'];
const ON_THE_WEB = ['document', 'table', 'tableRows', 'page', 'embeddedweb', 'file', 'task'];

/** Shows a board on the screen made for its kind; false for a kind without one. */
export function openBoard(board: OpenableBoard, place: Place = {}): boolean {
  const {messageId, postId, row, inBrowser, ...parameters} = place;
  const type = board.type ?? '';
  if (CHATS.includes(type)) {
    const message = messageId && {gotoMszId: messageId};
    navigate(ROUTE_NAMES.CHAT, {board_id: board.id, ...message, ...parameters});
  } else if (type === 'discussion') {
    const post = postId !== undefined && {gotoPostId: postId};
    navigate(ROUTE_NAMES.DISCUSSION, {board, ...post, ...parameters});
  } else if (type === 'embeddedweb' && inBrowser) {
    void openLink(board.payload?.url);
  } else if (ON_THE_WEB.includes(type)) {
    const tableRow = row && {...row, isFromBellNotf: true, type: 'tableRows'};
    navigate(ROUTE_NAMES.DISCUSSION_WEBVIEW, {board, ...tableRow, ...parameters});
  } else {
    return false;
  }
  return true;
}

/** For a tap on what can't be had: it's gone, not the user's to see, or the server is out of reach. */
export const tellNotOpened = () => showToast('This could not be opened.');

/** Opens the board with this server id, asking the server for one that isn't stored. */
export async function openBoardById(
  boardId: string,
  place?: Place,
  onFailure?: (answer?: {status?: number}) => void,
): Promise<void> {
  const stored = await BoardsDao.getSingleBoard(boardId);
  if (stored) {
    if (!openBoard(stored, place)) onFailure?.();
    return;
  }
  dispatch(
    threadActions.resolveNotification({boardId}, (status, answer) => {
      if (status !== 'SUCCESS') onFailure?.(answer);
      else if (!openBoard(answer, place)) onFailure?.();
    }),
  );
}

/** Shows the rooms of a workspace that the user is in. */
export function openRooms(wsId: string) {
  dispatch(workspaceActions.setActiveWsId(wsId));
  navigate(ROUTE_NAMES.DISCUSSION_ROOMS, {wsId});
}

/**
 * Shows the rooms of a workspace, asking the server for one that the user isn't known to be in. Whoever is only invited
 * finds it among those to join. `show` opens the screen once it is known.
 */
export async function openWorkspace(
  wId: string,
  tellMissing = tellNotOpened,
  show = (open: () => void) => open(),
): Promise<void> {
  const isOpenToUser = async () => {
    const stored = await workspaceOps.getWorkspacePromisified(wId).catch(() => undefined);
    return !!stored && isInWorkspace(stored as WorkspaceAccess);
  };
  if (await isOpenToUser()) return show(() => openRooms(wId));
  const [isFound, answer] = await new Promise<[boolean, any]>(found => {
    dispatch(workspaceActions.getWorkspace({wId}, (...told) => found(told as [boolean, any])));
  });
  if (!isFound) (isFinal(answer) ? tellMissing : tellNotOpened)();
  else if (await isOpenToUser()) show(() => openRooms(wId));
  else show(() => navigate(ROUTE_NAMES.JOIN_WORKSPACES));
}
