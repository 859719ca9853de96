import type {Boards} from '@/database';
import {muteRequest} from '@/components/options/muteOptions';
import type {MuteRequest} from '@/store/actions/requestBodies';

/**
 * An action that the user has chosen for a row, with a button or in the menu. `boardId` is the server's id.
 */
export type RowAction =
  | {action: 'muteAction' | 'unmuteAction'; payload: {boardId: string; requestObj: MuteRequest}}
  | {action: 'starAction'; payload: {boardId: string; starStatus: boolean}}
  | {action: 'deleteAction'; payload: {boardId: string; type: string; id?: string}}
  | {action: 'leaveGroupOrDiscussion'; payload: {boardId: string}};

/** The callbacks of the screen that shows the list. The screen sends the requests. */
export interface ThreadHost {
  /** Unmutes the board if `action` is "unmuteAction". Otherwise asks the user how long to mute it. */
  onMuteClicked(boardId: string, request?: MuteRequest, action?: 'unmuteAction'): void;
  onStarButtonClick(boardId: string, star: boolean): void;
  onDeleteButtonClick(boardId: string, type: string, id?: string): void;
  onLeaveConversation(boardId: string, onSuccess: () => void): void;
}

/** Calls the screen's callback for the action. */
export function runRowAction({action, payload}: RowAction, host: ThreadHost, onLeft: () => void) {
  switch (action) {
    case 'muteAction':
      return host.onMuteClicked(payload.boardId, payload.requestObj);
    case 'unmuteAction':
      return host.onMuteClicked(payload.boardId, payload.requestObj, action);
    case 'starAction':
      return host.onStarButtonClick(payload.boardId, payload.starStatus);
    case 'deleteAction':
      return host.onDeleteButtonClick(payload.boardId, payload.type, payload.id);
    case 'leaveGroupOrDiscussion':
      return host.onLeaveConversation(payload.boardId, onLeft);
  }
}

export const unmute = ({_id}: Boards): RowAction => ({
  action: 'unmuteAction',
  payload: {boardId: _id, requestObj: muteRequest()},
});
export const toggleStar = ({_id, star}: Boards): RowAction => ({
  action: 'starAction',
  payload: {boardId: _id, starStatus: !star},
});
export const remove = ({_id, type, id}: Boards): RowAction => ({
  action: 'deleteAction',
  payload: {boardId: _id, type, id},
});
export const leave = ({_id}: Boards): RowAction => ({
  action: 'leaveGroupOrDiscussion',
  payload: {boardId: _id},
});
