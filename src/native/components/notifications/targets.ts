import type {Boards, Posts} from '@/database';
import {BoardsDao} from '@/database/operations';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {discussionActions} from '@/store/actions/discussion';
import {meetingActions} from '@/store/actions/meetings';
import {threadActions} from '@/store/actions/threadList';
import {workspaceActions} from '@/store/actions/workspace';
import {isFinal} from '@/store/api';
import type {OnEnd} from '@/store/reducer';
import {dispatch} from '@/store/storeRef';
import {openBoard, tellNotOpened, type Place} from '../board/openBoard';
import type {NotificationEntity} from './descriptor';

/** The steps that the list of notifications and the tray have in common. What opens where, each decides for itself. */

type Tell = () => void;
/** Hands on what was found. Only the server can say that something is gone, or not the user's to see. */
const answered =
  <Found>(found: (item?: Found) => void, tellGone?: Tell) =>
  (status: string, answer?: any) => {
    if (status === 'SUCCESS') return found(answer);
    if (tellGone) (isFinal(answer) ? tellGone : tellNotOpened)();
    found();
  };

/** Asks the server for a board; nothing when it can't be had, of which `tellGone` makes a word to the user. */
export const fetchBoard = (boardId: string, tellGone?: Tell) =>
  new Promise<Boards | undefined>(found => {
    dispatch(threadActions.resolveNotification({boardId}, answered(found, tellGone)));
  });

/** The same for a post with its newest content; it can only be stored in a room that is. */
export async function fetchPost(
  boardId: string,
  postId: string,
  tellGone?: Tell,
): Promise<Posts | undefined> {
  if (!(await BoardsDao.isBoardAvailable(boardId))) await fetchBoard(boardId);
  return new Promise(found => {
    dispatch(threadActions.resolvePostNotification({boardId, postId}, answered(found, tellGone)));
  });
}

/** These have the server's answer stored, and end with it. */
export const fetchMessage = (messageId: string) =>
  new Promise<void>(done => {
    dispatch(threadActions.messageResolve({messageId}, null, done));
  });
export const fetchComment = (rId: string, postId: string, cId: string) =>
  new Promise<void>(done => {
    dispatch(discussionActions.resolveComment({rId, postId, cId}, () => done()));
  });

/** Whether the user may see it. */
export const fetchWorkspace = (wId: string) =>
  new Promise<boolean>(found => {
    dispatch(workspaceActions.getWorkspace({wId}, found));
  });
export const fetchTask = (id: string) =>
  new Promise<boolean>(found => {
    const ended: OnEnd = outcome => found(outcome === 'done');
    dispatch(meetingActions.getTaskDetails({id}, undefined, undefined, ended));
  });

/** Opens a board that something happened to, a table at the row it happened to. */
export function openNotifiedBoard(
  board: Boards,
  {id: pageId, tableId, rowId}: NotificationEntity,
  place: Place,
) {
  const isInTable = board.type === 'table' && !!rowId;
  openBoard(board, {...place, ...(isInTable && {row: {pageId, tableId, rowId}})});
}

/** Their screens fetch what they show, and tell when it can't be had. */
export const openMeeting = (eventId: string) => navigate(ROUTE_NAMES.MEETING_DETAILS, {eventId});
export const openTask = (taskId: string) => navigate(ROUTE_NAMES.TASK_DETAILS, {taskId});
