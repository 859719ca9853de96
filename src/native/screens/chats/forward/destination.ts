import type {AvatarProps} from '@/components/Avatar';
import {otherPerson, peopleText} from '@/components/chats/boardTitle';
import type {Boards} from '@/database';
import {logoPicture} from '@/lib/logos';
import {memberListToText} from '@/lib/names';
import {decode} from '@/lib/htmlEntities';
import {listedTitle, type RowRecords} from '../list/threadRow';
import {listedMembers, picturedMembers, plainMember, type GroupMember} from '../list/groupPictures';

/** A chat or room to which the user can send something, as shown in a list. */
export interface Destination {
  title: string;
  subtitle: string;
  /** Undefined for a room, which has an icon instead. */
  avatar?: AvatarProps;
  /** The id of the workspace whose logo is shown before the title. */
  wsId?: string;
}

function avatarOf(
  {type, logo}: Boards,
  name: string,
  members: readonly GroupMember[],
  membersCount: number,
  other?: GroupMember,
) {
  return {
    name: name.toUpperCase(),
    groupMembers: members.map(plainMember),
    groupPicture: logoPicture(logo),
    isGroupChat: type === 'groupChat',
    membersCount,
    profileIcon: other?.icon,
    userId: other?.id,
    color: other?.color,
  };
}

/**
 * Returns the row of a board in the lists for forwarding messages and for sharing. The subtitle names the
 * people in the board.
 */
export function shareDestination(board: Boards, records: RowRecords): Destination {
  const {recentMembers, members} = records;
  const title = listedTitle(board, records);
  let subtitle = peopleText(board, members, recentMembers);
  if (board.type === 'discussion') {
    if (recentMembers.length && !subtitle) {
      subtitle = memberListToText(members, board.membersCount) || '[No Members Added]';
    }
    return {title, subtitle: decode(subtitle)};
  }
  const other = otherPerson(board, listedMembers(board, recentMembers));
  if (other) subtitle = other.emailId;
  const avatar = avatarOf(
    board,
    title,
    picturedMembers(recentMembers, members),
    members.length || board.membersCount,
    other,
  );
  return {title, subtitle: decode(subtitle), avatar};
}

/**
 * Returns the row of a board in the list for forwarding posts. A room also shows the logo of its workspace.
 */
export function postDestination(board: Boards, records: RowRecords): Destination {
  const destination = shareDestination(board, records);
  return board.type === 'discussion' ? {...destination, wsId: board.wsId} : destination;
}
