import {openBoard, openBoardById, openWorkspace, type OpenableBoard} from '@/components/board/openBoard';
import {databaseManager} from '@/database';
import {showToast} from '@/lib/toast';
import type {UnfurlData} from './unfurl';

const FORBIDDEN = 403;

export const tellNoAccess = () => showToast("You don't have access to this object.");

/**
 * Opens the room, document, table or workspace of an internal link, with the data from the link's preview.
 */
export function openBoardType({board, ws, context}: UnfurlData) {
  if (!databaseManager.active) return;
  if (!board) {
    if (ws && context?.resourceId && context.resourceType === 'ws') void openWorkspace(context.resourceId);
    return;
  }
  const {wsId, id, rows, name, type, payload} = board;
  if (type === 'discussion') {
    // The new timestamp makes the room render again if it is already open.
    const place = {rerender: true, timeStamp: Date.now()};
    void openBoardById(id, place, answer => answer?.status === FORBIDDEN && tellNoAccess());
  } else if (['document', 'table', 'embeddedweb'].includes(type)) {
    openBoard({wsId, _id: id, id, rows, name, type, payload} as OpenableBoard, {inBrowser: true});
  }
}
