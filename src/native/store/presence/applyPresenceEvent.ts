import {accountStore} from '@/database';
import {BoardsDao, MessagesDao, PostsDao, workspaceOps} from '@/database/operations';
import {isBeginning} from '@/database/operations/history';
import {fieldsOf} from '@/lib/fromOthers';
import {discussionActions} from '../actions/discussion';
import {meetingActions} from '../actions/meetings';
import {messageBoardsActions} from '../actions/messageBoards';
import type {PresenceEvent} from '../actions/notification';
import {threadActions} from '../actions/threadList';
import {vantuActions} from '../actions/vantuNotifications';
import {workspaceActions} from '../actions/workspace';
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

const {updateBoard, updatePost, updatePostComponents} = discussionActions;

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
  if (board && (!last || isBeginning(last))) dispatch(threadActions.addBoardIntoDB({id: boardId}, undefined));
}

const storeWorkspace = on('ws', ws => dispatch(workspaceActions.updateWorkspace(ws)));
const storeMessage = on('message', (message, {code}) => dispatch(threadActions.updateMessage(message, code)));
const countPost = on('post', (post, {code}) =>
  dispatch(updatePost({response: post, flag: 'addPost', t: code})),
);
const passPost = (flag: string) => on('post', post => dispatch(updatePost({response: post, flag})));
const passBoard = (flag: string) => on('board', board => dispatch(updateBoard({response: board, flag})));
const storeBoardItself = on('board', board => dispatch(updateBoard(board)));

const deleteBoard = on('board', (_, {entity}) =>
  dispatch(threadActions.deleteThreadChatFromDB(entity.boardId)),
);

const markBoard =
  (isRead: boolean): Effect =>
  ({payload}) => {
    if (payload?.boardId) change(BoardsDao.updateUnreadCount(payload.boardId, isRead));
  };

const tellMeetingsChanged: Effect = ({code, payload}) => {
  if (payload) dispatch(meetingActions.eventsChanged({...payload, isCancelled: code === 'emd'}));
};

/** What an event does, by its code. */
const EFFECTS = new Map<string, Effect>(
  Object.entries<Effect>({
    wrm: on('ws', ws => change(workspaceOps.updateIsMember(ws))),
    wsc: storeWorkspace,
    wen: storeWorkspace,
    wu: storeWorkspace,
    wus: storeWorkspace,
    wac: storeWorkspace,
    wd: on('ws', ({id, isWsDeleted}) => {
      if (isWsDeleted) dispatch(workspaceActions.deleteWorkspaceDB(id));
    }),

    r: ({payload, entity}) => {
      const reminder = payload?.reminder;
      if (entity.id && reminder) remind(reminder.resourceType, entity.id, reminder);
    },
    zur: ({custom, entity}) => {
      if (entity.id) remind(custom.resourceType, entity.id, {userId: custom.userId});
    },

    bam: on('board', board => {
      const flag = board.type === 'groupChat' ? 'updateBoard' : '';
      dispatch(updateBoard({response: board, flag}));
    }),
    bc: on('board', board => {
      if (['groupChat', 'discussion'].includes(board.type)) {
        dispatch(updateBoard({response: board, flag: 'updateBoard'}));
      } else dispatch(updatePost({response: board, flag: ''}));
    }),
    bcd: deleteBoard,
    bd: deleteBoard,
    bar: on('board', ({id, isMember}, {event: {userId}}) => {
      if (!userId) return;
      change(BoardsDao.deleteUserFromThread(userId, id));
      if (userId === accountStore.getUserId()) change(BoardsDao.updateIsMemberStatus(id, isMember));
    }),
    bne: passBoard('updateBoard'),
    baa: on('board', board => {
      dispatch(updateBoard({response: board, flag: 'updateDiscussion'}));
      dispatch(discussionActions.getBoardMembers({wsId: board.wsId, rId: board.id}));
    }),
    bu: on('board', board => {
      if (board.type === 'discussion') dispatch(updateBoard({response: board, flag: 'updateDiscussion'}));
      else dispatch(messageBoardsActions.updateMessageBoard(board));
    }),
    bms: storeBoardItself,
    bsu: storeBoardItself,
    zbr: markBoard(true),
    zbo: markBoard(true),
    zbu: markBoard(false),

    p: countPost,
    pm: countPost,
    pt: passPost('addPost'),
    pc: passPost('addComment'),
    pem: passPost('addComment'),
    pcr: passPost('addReply'),
    pd: passPost('deletePost'),
    pe: on('post', (post, {entity: {isMetaUpdated = false}}) => {
      const update = isMetaUpdated ? updatePost : updatePostComponents;
      dispatch(update({response: {...post, isMetaUpdated}, flag: 'updatePost'}));
    }),
    pcd: ({entity: {postId, id}}) => {
      if (postId && id) change(PostsDao.deleteComment(postId, id));
    },
    pr: ({payload}) => {
      if (payload) dispatch(messageBoardsActions.markPostsAsRead(payload));
    },

    m: storeMessage,
    mm: storeMessage,
    me: storeMessage,
    mt: storeMessage,
    zme: storeMessage,
    med: parts => {
      if (parts.custom.event === 'zv_message_edit') storeMessage(parts);
      else if (parts.payload) dispatch(messageBoardsActions.markMessagesAsRead(parts.payload));
    },
    md: on('message', message => change(MessagesDao.updateDeleteMessage(message))),
    msd: on('message', ({messageId}, {entity}) => change(removeMessage(messageId, entity.boardId))),

    emu: tellMeetingsChanged,
    emd: tellMeetingsChanged,
  }),
);

/** Brings one event of the presence socket into the local copy and the store. */
export function applyPresenceEvent(event: PresenceEvent) {
  const {payload, nStats} = event;
  const custom: CustomData = fieldsOf(event.customdata);
  const code = custom.t ?? '';
  EFFECTS.get(code)?.({code, event, custom, entity: custom.ed ?? {}, payload});

  const bell = nStats?.bell;
  if (typeof bell === 'number' && bell >= 0) dispatch(vantuActions.updateCount(bell));
}
