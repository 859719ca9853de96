import {BoardsDao, MessagesDao, PostsDao, isOwn, workspaceOps} from '@/database/operations';
import {isBeginning} from '@/database/operations/history';
import {getUserId} from '@/lib/currentUser';
import type {EventCode} from '@/lib/eventCodes';
import {fieldsOf} from '@/lib/fromOthers';
import {threadActions} from '../actions/chats';
import {messageActions} from '../actions/messages';
import {discussionActions} from '../actions/rooms';
import {meetingActions} from '../actions/meetings';
import {knowledgeActions} from '../actions/documents';
import type {PresenceEvent} from '../actions/presence';
import {vantuActions} from '../actions/notifications';
import {workspaceActions} from '../actions/workspaces';
import {dispatch} from '../storeRef';

type CustomData = NonNullable<PresenceEvent['customdata']>;

/** An event taken apart for its effect. */
type Parts = {
  code: string;
  event: PresenceEvent;
  custom: CustomData;
  entity: NonNullable<CustomData['ed']>;
  payload: any;
};
type Effect = (parts: Parts) => void;

/** Starts a change of the local copy. A record that isn't stored here has nothing to change. */
function change(operation: Promise<unknown>) {
  operation.catch(() => {});
}

/** An effect on one object of the event's payload; an event without it has none. */
const on =
  (part: 'ws' | 'board' | 'post' | 'message', effect: (object: any, parts: Parts) => void): Effect =>
  parts => {
    const object = parts.payload?.[part];
    if (object) effect(object, parts);
  };

function remind(resourceType: string | undefined, id: string, reminder: any) {
  if (resourceType === 'message') change(MessagesDao.updateReminder(reminder, id));
  if (resourceType === 'post') change(PostsDao.updatePostReminder(id, reminder));
}

/** Of a chat that was never opened here only its last message is stored: the server knows which one is last now. */
async function removeMessage(messageId: string, boardId = '') {
  await MessagesDao.deleteMessageObject(messageId);
  const board = await BoardsDao.getSingleBoard(boardId);
  const activity = await board?.lastActivity.fetch();
  const last = await activity?.message.fetch();
  if (board && (!last || isBeginning(last))) dispatch(threadActions.addBoardIntoDB({_id: boardId}));
}

const storeWorkspace = on('ws', ws => dispatch(workspaceActions.updateWorkspace(ws)));
const storeMessage = on('message', (message, {code}) =>
  dispatch(messageActions.updateMessage(message, code)),
);

const storeBoard = on('board', board => change(BoardsDao.updateBoard(board)));
const deleteBoard: Effect = ({payload, entity: {boardId}}) => {
  if (payload?.board && boardId) change(BoardsDao.deleteBoardBy_id(boardId));
};

const {updatePostWithWrite, updatePostComponenets} = PostsDao;
const storePost = on('post', post => change(updatePostWithWrite(post)));
/** One that others have written counts as unread. */
const storeNewPost = on('post', post => change(updatePostWithWrite(post, !isOwn(post))));
/** Its room stays where it stands in the lists. */
const storeComment = on('post', post => change(updatePostWithWrite(post, false, false)));

const markBoard =
  (isRead: boolean): Effect =>
  ({payload}) => {
    if (payload?.boardId) change(BoardsDao.updateUnreadCount(payload.boardId, isRead));
  };

const tellMeetingsChanged: Effect = ({code, payload}) => {
  if (payload) dispatch(meetingActions.eventsChanged({...payload, isCancelled: code === 'emd'}));
};

/** What an event does, by its code. It writes by itself; a task does where the server has to be asked as well. */
const EFFECTS = new Map<string, Effect>(
  Object.entries<Effect>({
    wrm: on('ws', ws => {
      change(workspaceOps.updateIsMember(ws));
      dispatch(workspaceActions.updateWorkspace()); // the list of workspaces may name it
    }),
    wsc: storeWorkspace,
    wen: storeWorkspace,
    wu: storeWorkspace,
    wus: storeWorkspace,
    wac: storeWorkspace,
    wd: on('ws', ({id, isWsDeleted}) => {
      if (isWsDeleted && id) change(workspaceOps.deleteWorkspace(id));
    }),

    r: ({payload, entity}) => {
      const reminder = payload?.reminder;
      if (entity.id && reminder) remind(reminder.resourceType, entity.id, reminder);
    },
    zur: ({custom, entity}) => {
      if (entity.id) remind(custom.resourceType, entity.id, {userId: custom.userId});
    },

    bam: storeBoard,
    bc: on('board', (board, parts) => {
      if (['groupChat', 'discussion'].includes(board.type)) storeBoard(parts);
    }),
    bcd: deleteBoard,
    bd: deleteBoard,
    bar: on('board', ({id, isMember}, {event: {userId}}) => {
      if (!userId) return;
      change(BoardsDao.deleteUserFromThread(userId, id));
      if (userId === getUserId()) change(BoardsDao.updateIsMemberStatus(id, isMember));
    }),
    bne: storeBoard,
    baa: on('board', ({wsId, id}, parts) => {
      storeBoard(parts);
      dispatch(discussionActions.getBoardMembers({wsId, rId: id}));
    }),
    bu: on('board', ({type}, parts) => {
      storeBoard(parts);
      // The sections of the workspaces' list may name it.
      if (type !== 'discussion') dispatch(workspaceActions.updateWorkspace());
    }),
    bms: storeBoard,
    bsu: storeBoard,
    zbr: markBoard(true),
    zbo: markBoard(true),
    zbu: markBoard(false),

    p: storeNewPost,
    pm: storeNewPost,
    pt: storePost,
    pc: storeComment,
    pem: storeComment,
    pcr: storePost,
    pd: on('post', ({postId, boardId}) => {
      if (postId) change(PostsDao.deletePost(postId).then(() => BoardsDao.updateLastActivity(boardId)));
    }),
    pe: on('post', (post, {entity: {isMetaUpdated = false}}) => {
      const edited = {...post, isMetaUpdated};
      change(isMetaUpdated ? updatePostWithWrite(edited, false, false) : updatePostComponenets(edited));
    }),
    pcd: ({entity: {postId, id}}) => {
      if (postId && id) change(PostsDao.deleteComment(postId, id));
    },
    pr: ({payload}) => {
      if (payload?.boardId && payload.lastReadPostId) change(BoardsDao.doMarkPostsAsRead(payload));
    },

    m: storeMessage,
    mm: storeMessage,
    me: storeMessage,
    mt: storeMessage,
    zme: storeMessage,
    med: parts => {
      const {custom, payload} = parts;
      if (custom.event === 'zv_message_edit') storeMessage(parts);
      else if (payload?.boardId && payload.lastMsgReadId) change(BoardsDao.doMarkMessagesAsRead(payload));
    },
    md: on('message', message => change(MessagesDao.updateDeleteMessage(message))),
    msd: on('message', ({messageId}, {entity}) => change(removeMessage(messageId, entity.boardId))),

    emu: tellMeetingsChanged,
    emd: tellMeetingsChanged,
  } satisfies Partial<Record<EventCode, Effect>>),
);

const POST_CHANGES = new Set(['p', 'pc', 'pe', 'pd', 'pcd']);

/** Brings one event of the presence socket into the local copy and the store. */
export function applyPresenceEvent(event: PresenceEvent) {
  const {payload, nStats} = event;
  const custom: CustomData = fieldsOf(event.customdata);
  const code = custom.t ?? '';
  const entity = custom.ed ?? {};
  EFFECTS.get(code)?.({code, event, custom, entity, payload});
  // Comments on a document come as posts, and the replies to them as comments.
  if (POST_CHANGES.has(code) && entity.boardId) dispatch(knowledgeActions.commentsChanged(entity.boardId));

  const bell = nStats?.bell;
  if (typeof bell === 'number' && bell >= 0) dispatch(vantuActions.updateCount(bell));
}
