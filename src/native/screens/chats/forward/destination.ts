import {decode} from 'he';
import type {AvatarProps} from '@/components/Avatar';
import type {Boards} from '@/database';
import {getUserId} from '@/lib/currentUser';
import {fullName, memberListToText} from '@/lib/names';
import type {Surroundings} from '../list/threadRow';
import {listedMembers, otherPerson, pictures, type Person} from '../list/threadTitle';

/** What the row of a chat or room to send to says. */
export interface Destination {
  title: string;
  subtitle: string;
  /** Rooms have a drawing. */
  avatar?: AvatarProps;
  /** The workspace to name before the title. */
  wsId?: string;
}

const isNamed = (text: string) => text !== '';

function avatarOf(
  {type}: Boards,
  name: string,
  members: readonly Person[],
  membersCount: number,
  other?: Person,
) {
  const groupMembers = members.map(({id, fN, icon, color}) => ({id, fN, icon, color}));
  return {
    name: name.toUpperCase(),
    groupMembers,
    isGroupChat: type === 'groupChat',
    membersCount,
    profileIcon: other?.icon,
    userId: other?.id,
    color: other?.color,
  };
}

const decoded = ({title, subtitle, ...rest}: Destination): Destination => ({
  ...rest,
  title: decode(title),
  subtitle: decode(subtitle),
});

const nameOrAddress = (person: Person) => (person.fN && person.lN ? fullName(person) : person.emailId);

/** For messages, and for what other apps share: the board, and under it the other people. */
export function shareDestination(board: Boards, {recentMembers, members}: Surroundings): Destination {
  const isRoom = board.type === 'discussion';
  const others = recentMembers.filter(({id, emailId}) => id && emailId && id !== getUserId());
  let title = board.name;
  let subtitle = others.map(nameOrAddress).join(', ').trim();
  if (isRoom && recentMembers.length && !subtitle) {
    subtitle = memberListToText(members, board.membersCount) || '[No Members Added]';
  }
  if (!title) {
    title = subtitle;
    if (board.type === 'directChat') subtitle = others.map(({emailId}) => emailId).join(', ');
  }
  if (isRoom) return decoded({title, subtitle});

  const pictured = listedMembers(board, recentMembers);
  const other = otherPerson(board, pictured);
  if (other && pictured.length === 2) title = fullName(other);
  const avatar = avatarOf(
    board,
    title,
    pictures(recentMembers, members),
    members.length || board.membersCount,
    other,
  );
  return decoded({title, subtitle, avatar});
}

const othersText = ({name, membersCount}: Boards, shown: number) =>
  !name.trim() && membersCount > 3 ? ` and ${membersCount - shown} others` : '';

/** For posts: the board, and under it its people, the user among them. */
export function postDestination(board: Boards, {recentMembers, members}: Surroundings): Destination {
  const {type, name, membersCount, wsId} = board;
  const isRoom = type === 'discussion';
  const names = recentMembers
    .map(person => (isRoom && recentMembers.length === 1 ? fullName(person) : person.fN || person.lN))
    .filter(isNamed)
    .join(', ');
  const subtitle = names && names + othersText(board, recentMembers.length);
  if (isRoom) return decoded({title: name || subtitle, subtitle, wsId});

  const other = otherPerson(board, recentMembers);
  const title = other ? fullName(other) : name || names;
  return decoded({
    title,
    subtitle,
    avatar: avatarOf(board, subtitle, pictures(recentMembers, members), membersCount, other),
  });
}
