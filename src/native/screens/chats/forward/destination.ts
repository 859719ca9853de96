import type {AvatarProps} from '@/components/Avatar';
import {otherPerson, peopleText} from '@/components/chats/boardTitle';
import type {Boards} from '@/database';
import {logoPicture} from '@/lib/logos';
import {memberListToText} from '@/lib/names';
import {decode} from '@/lib/htmlEntities';
import {listedTitle, type Surroundings} from '../list/threadRow';
import {listedMembers, pictures, type GroupMember} from '../list/groupPictures';

/** What the row of a chat or room to send to says. */
export interface Destination {
  title: string;
  subtitle: string;
  /** Rooms have a drawing. */
  avatar?: AvatarProps;
  /** The workspace to name before the title. */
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
    groupMembers: members,
    groupPicture: logoPicture(logo),
    isGroupChat: type === 'groupChat',
    membersCount,
    profileIcon: other?.icon,
    userId: other?.id,
    color: other?.color,
  };
}

/** The board, and under it the other people in it: for messages, posts, and for what other apps share. */
export function shareDestination(board: Boards, around: Surroundings): Destination {
  const {recentMembers, members} = around;
  const title = listedTitle(board, around);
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
    pictures(recentMembers, members),
    members.length || board.membersCount,
    other,
  );
  return {title, subtitle: decode(subtitle), avatar};
}

/** For posts, which also name the workspace of a room. */
export function postDestination(board: Boards, around: Surroundings): Destination {
  const destination = shareDestination(board, around);
  return board.type === 'discussion' ? {...destination, wsId: board.wsId} : destination;
}
