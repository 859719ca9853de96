import type {NotificationCustomData, NotificationEntity} from '@/components/notifications/descriptor';
import {
  fetchBoard,
  fetchPost,
  openMeeting,
  openNotifiedBoard,
  openTask,
} from '@/components/notifications/targets';
import {openBoard, openWorkspace} from '@/components/board/openBoard';
import type {Boards} from '@/database';
import {BoardsDao} from '@/database/operations';
import type {EventCode} from '@/lib/eventCodes';
import {personName} from '@/lib/names';
import {navigate, noteTap} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {showToast} from '@/lib/toast';
import {showAlert} from '@/platform/alert';
import {vantuActions} from '@/store/actions/notifications';
import {dispatch} from '@/store/storeRef';

/** These parameters make the back button return to the list of notifications. */
const fromList = {isFromNotificationTab: true};
const fromListToChat = {...fromList, isFromNotification: true};
const missing = () => showAlert('Resource not found', undefined, [{text: 'OK'}]);

const NO_ACCESS = "You don't have access to this board";
const UNREACHABLE: Record<string, string> = {bam: NO_ACCESS, btra: "You don't have access to this object"};

/** Returns the board. If the user has no access to it, shows a message and returns undefined. */
async function allowedBoard(t: string, boardId: string): Promise<Boards | undefined> {
  const stored = t === 'btra' ? null : await BoardsDao.getSingleBoard(boardId);
  if (stored?.isMember) return stored;
  if (stored) return void showToast(NO_ACCESS);
  return fetchBoard(boardId, () => showToast(UNREACHABLE[t] ?? 'This board no longer exists'));
}

/**
 * Returns the route parameters that open the board at the message or post of the notification. In a chat, an
 * id that starts with "i" is that of the chat itself, so the chat opens at its end.
 */
function placeOnBoard(t: string, {type, id}: NotificationEntity) {
  if (type !== 'groupChat') return {...fromList, postId: t === 'bam' ? null : id};
  return {...fromListToChat, ...(id && !id.startsWith('i') && {messageId: id})};
}

async function openMessage({boardId, id}: NotificationEntity, mayOpen: () => boolean) {
  if (!boardId) return;
  const board = (await BoardsDao.getSingleBoard(boardId)) ?? (await fetchBoard(boardId, missing));
  if (board && mayOpen()) openBoard(board, {...fromListToChat, messageId: id});
}

async function openComments({boardId, postId, id}: NotificationEntity, mayOpen: () => boolean) {
  const wanted = postId || id;
  if (!wanted || !boardId) return;
  const post = await fetchPost(boardId, wanted, missing);
  if (post && mayOpen()) navigate(ROUTE_NAMES.COMMENT_SECTION, {post, boardId, ...fromList});
}

/**
 * Asks the assistant to respond to a meeting request. Once the message is sent, the list of notifications
 * closes, and the user sees the assistant's chat, where the answer appears.
 */
function answerMeetingRequest(mId: string | undefined, {organizer}: NotificationEntity, leave: () => void) {
  const name = personName(organizer);
  const message = `Respond to the meeting request${name && ` by ${name}`}`;
  const request = {
    type: 'notification_action',
    message,
    data: {mId, meetingMessage: message},
    dataType: 'respond_meeting',
  };
  dispatch(vantuActions.sendZolvaBotMessage(request, isSent => isSent && leave()));
}

/** Opens the subject of a notification. `leave` closes the list. */
export async function resolveNotificationData(cd: NotificationCustomData | undefined, leave: () => void) {
  const {t, ed, mId, eventId} = cd ?? {};
  if (!t || !ed) return;
  const mayOpen = noteTap();
  switch (t as EventCode) {
    case 'm':
    case 'mm':
    case 'mt':
      return openMessage(ed, mayOpen);
    case 'pc':
    case 'pcm':
    case 'pm':
      return openComments(ed, mayOpen);
    case 'med':
    case 'me':
    case 'md':
    case 'p':
    case 'pem':
    case 'bam':
    case 'bc':
    case 'bar':
    case 'baa':
    case 'bne':
    case 'btra': {
      const board = ed.boardId && (await allowedBoard(t, ed.boardId));
      if (!board || !mayOpen()) return;
      if (t.startsWith('m')) openBoard(board, fromListToChat);
      else openNotifiedBoard(board, ed, placeOnBoard(t, ed));
      return;
    }
    case 'wsa':
      return ed.wsId && openWorkspace(ed.wsId, () => showToast('Workspace does not exist !!! '));
    case 'zceu':
      return eventId && openMeeting(eventId);
    case 'zms':
      return mId && openMeeting(mId);
    case 'zta':
    case 'ztdr':
      return ed.id && openTask(ed.id);
    case 'zmr':
      return answerMeetingRequest(mId, ed, leave);
  }
}
