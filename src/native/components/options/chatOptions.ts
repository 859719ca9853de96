import {ResourceState, type Boards} from '@/database';

export type ChatOptionId =
  | 'starConversation'
  | 'mute'
  | 'markAsUnread'
  | 'view_files'
  | 'clear_conversation'
  | 'selectmessages'
  | 'manageGroup'
  | 'leaveConversation'
  | 'delete_conversation';

interface ChatOption {
  id: ChatOptionId;
  text: string;
  icon: string;
}

// For the first three, `ActionOptionItem` shows a title and icon that depend on the state of the chat.
const star: ChatOption = {id: 'starConversation', text: 'Star Conversation', icon: 'qn-starred'};
const mute: ChatOption = {id: 'mute', text: 'Mute', icon: 'Mute'};
const markUnread: ChatOption = {id: 'markAsUnread', text: 'Mark As Unread', icon: 'Mark_As_Read'};
const files: ChatOption = {id: 'view_files', text: 'View Files', icon: 'View_Files'};
const clear: ChatOption = {id: 'clear_conversation', text: 'Clear Chat History', icon: 'Retry'};
const select: ChatOption = {id: 'selectmessages', text: 'Select Messages', icon: 'CheckBox'};
const manage: ChatOption = {id: 'manageGroup', text: 'Manage', icon: 'Admin-Settings'};
const leave: ChatOption = {id: 'leaveConversation', text: 'Leave', icon: 'Exit'};
const remove: ChatOption = {id: 'delete_conversation', text: 'Delete', icon: 'Delete_T'};

const DIRECT_CHAT = [star, mute, markUnread, files, clear, select, remove];
const GROUP_CHAT = [star, mute, markUnread, files, clear, select, manage, leave];
/** For a group that the user has left, or that the server doesn't know yet. */
const UNCONNECTED_GROUP_CHAT = [star, files, select, remove];

/** Returns the options for a chat, in the order of the menu. */
export function chatOptions(board: Pick<Boards, 'type' | 'boardState'> | undefined, isParticipant: boolean) {
  if (board?.boardState === ResourceState.DELETED) return [remove];
  if (board?.type !== 'groupChat') return DIRECT_CHAT;
  const isConnected = isParticipant && board.boardState !== ResourceState.DRAFT;
  return isConnected ? GROUP_CHAT : UNCONNECTED_GROUP_CHAT;
}
