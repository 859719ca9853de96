import type {Boards} from '@/database';
import {getUserId} from '@/lib/currentUser';
import {fullName, type NamedPerson} from '@/lib/names';

type Titled = Partial<Pick<Boards, 'name' | 'type' | 'membersCount'>>;
type People = readonly NamedPerson[];

function namesOf({type, membersCount = 0}: Titled, members: People, recentMembers: People): string {
  const named = type === 'directChat' ? members.filter(({id}) => id !== getUserId()) : recentMembers;
  const names = named
    .map(person => (members.length > 1 ? person.fN || person.lN || '' : fullName(person)))
    .join(', ');
  return names && membersCount > 3 ? `${names} and ${membersCount - recentMembers.length} others` : names;
}

/** What an open chat is called: by the other person, by its own name, or by its people. */
export function getTitleName(
  board?: Titled | null,
  members: People = [],
  recentMembers: People = [],
): string {
  if (!board) return '';
  const [first, second] = members;
  const isPair = board.type === 'directChat' && members.length === 2;
  const title = isPair
    ? fullName(first.id === getUserId() ? second : first)
    : board.name || namesOf(board, members, recentMembers);
  return title.replace(/, $/, '');
}
