import {
  ResourceState,
  type Boards,
  type Components,
  type Contacts,
  type Messages,
  type Posts,
  type Workspaces,
} from '@/database';
import {creationText, messageText, postText} from '@/components/chats/activityText';
import {getTitleName, otherPerson} from '@/components/chats/boardTitle';
import {isMuted} from '@/components/options/muteOptions';
import {isDeleted, isDraft} from '@/database/operations';
import {t} from '@/i18n';
import {discussionsACL} from '@/lib/accessRules';
import {getTimeline} from '@/lib/dates';
import {logoPicture} from '@/lib/logos';
import {decode} from '@/lib/htmlEntities';
import {listedMembers, picturedMembers, plainMember, type GroupMember} from './groupPictures';

/** The stored records that the row of a board needs besides the board itself. */
export interface RowRecords {
  recentMembers: Contacts[];
  /** All members. They are only read for some types of board: see `ThreadSource.membersOf`. */
  members: Contacts[];
  creator?: Contacts;
  /** The newest message, which may be unsent. */
  message?: Messages;
  post?: Posts;
  /** The server's id of the newest message or post. Unsent ones don't count. */
  lastItemId?: string;
  /** The components of `message` or `post`. */
  parts: Components[];
  sender?: Contacts;
  /** Only set if the board is a room and another room has the same name. */
  workspace?: Workspaces;
}

/** Returns the title of a board in lists. It contains the workspace if several rooms have the same name. */
export function listedTitle(board: Boards, {members, recentMembers, workspace}: RowRecords): string {
  const title = getTitleName(board, members, recentMembers);
  return workspace ? `${title} · ${decode(workspace.name)}` : title;
}

function avatar(board: Boards, shown: GroupMember[], members: GroupMember[]) {
  const other = otherPerson(board, shown);
  const groupMembers = picturedMembers(shown, members);
  return {
    isGroupChat: board.type === 'groupChat',
    profileIcon: other?.icon,
    userId: other?.id,
    color: board.isMember ? other?.color : undefined,
    groupMembers,
    groupPicture: logoPicture(board.logo),
    membersCount: Math.max(board.membersCount, members.length, members.length && groupMembers.length),
  };
}

function timeText({type, sortTime}: Boards, message?: Messages, post?: Posts) {
  if ((message ?? post)?.messageState === ResourceState.FAILED) return t('Failed');
  if (type !== 'discussion') {
    if (message?.messageState === ResourceState.DRAFT) return '[Draft]';
    if (!message?.sentOn) return '';
  }
  return getTimeline(sortTime, 'thread');
}

/** Returns how the user can remove the board from the list, or undefined if they can't. */
function removal(board: Boards): 'delete' | 'leave' | undefined {
  const {type, isMember, isAllMembers} = board;
  if (isDeleted(board)) return 'delete';
  if (type === 'directChat') return 'delete';
  // The server can't remove the user from a group that it doesn't know yet.
  if (type === 'groupChat') return isMember && !isDraft(board) ? 'leave' : 'delete';
  if (discussionsACL(board).isOwner) return 'delete';
  return isMember && !isAllMembers ? 'leave' : undefined;
}

/** Returns everything that the row of a board shows, as plain values that can be compared. */
export function threadRow(board: Boards, records: RowRecords) {
  const {message, post, parts, sender, creator} = records;
  const shown = listedMembers(board, records.recentMembers.map(plainMember));
  return {
    id: board.id,
    title: listedTitle(board, records),
    type: board.type,
    isMember: board.isMember,
    avatar: avatar(board, shown, records.members.map(plainMember)),
    time: timeText(board, message, post),
    preview: message
      ? messageText({state: message.state, parts, sender})
      : post
        ? postText({parts, sender}, creator)
        : isDeleted(board)
          ? t(board.type === 'discussion' ? 'This room isn’t available' : 'This chat isn’t available')
          : creationText(creator),
    isDeleted: isDeleted(board),
    isStarred: board.star,
    isMuted: isMuted(board),
    unreadCount: board.unreadCount || 0,
    lastItemId: records.lastItemId,
    isLinked: board.type === 'discussion' && board.isObc === true,
    removal: removal(board),
  };
}

export type ThreadRow = ReturnType<typeof threadRow>;
