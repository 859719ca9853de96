import {combineLatest, from, of, type Observable} from 'rxjs';
import {map, switchMap} from 'rxjs/operators';
import type {Boards} from '@/database';
import {BoardsDao} from '@/database/operations';
import {getUserId} from '@/lib/currentUser';
import {byName, personName, shortName, type NamedPerson} from '@/lib/names';
import {decode} from '@/lib/htmlEntities';
import {useObserved} from '../useObserved';
import {observeRecentMembers} from './observeBoard';

type Titled = Partial<Pick<Boards, 'name' | 'type' | 'membersCount' | 'isMember'>>;
type People = readonly NamedPerson[];

const NAMED = 3;

/** The person that a one-to-one chat is with. */
export function otherPerson<T extends NamedPerson>({type}: Titled, members: readonly T[]): T | undefined {
  if (type !== 'directChat' || members.length > 2) return undefined;
  return members.find(({id}) => id !== getUserId()) ?? members[0];
}

/**
 * The first names of some people and the number of the others, without the user. Whoever has written last makes no
 * difference; the recent members stand in while the others aren't known.
 */
export function peopleText(board: Titled, members: People, recentMembers: People = []): string {
  const known = members.length ? members : recentMembers;
  const others = [...new Map(known.map(person => [person.id, person])).values()]
    .filter(person => person.id !== getUserId() && shortName(person))
    .sort((one, other) => byName(one, other) || (one.id ?? '').localeCompare(other.id ?? ''));
  const othersCount = Math.max(others.length, (board.membersCount ?? 0) - (board.isMember === false ? 0 : 1));
  if (others.length === 1 && othersCount === 1) return personName(others[0]);
  const names = others.slice(0, NAMED).map(shortName);
  const unnamed = othersCount - names.length;
  const text = names.join(', ');
  return text && unnamed > 0 ? `${text} and ${unnamed} ${unnamed === 1 ? 'other' : 'others'}` : text;
}

/** What a chat or room is called everywhere: by the other person, by its own name, or by its people. */
export function getTitleName(
  board?: Titled | null,
  members: People = [],
  recentMembers: People = [],
): string {
  if (!board) return '';
  const known = members.length ? members : recentMembers;
  const other = otherPerson(board, known);
  if (other) return decode(personName(other));
  return decode(board.name?.trim() || peopleText(board, members, recentMembers) || personName(known[0]));
}

/** The title of a stored board, and what it becomes. */
export const observeTitle = (board: Boards): Observable<string> =>
  board
    .observe()
    .pipe(
      switchMap(({name, type}) =>
        name?.trim() && type !== 'directChat'
          ? of(getTitleName(board))
          : combineLatest([board.members.observe(), observeRecentMembers(board)]).pipe(
              map(([members, recentMembers]) => getTitleName(board, members, recentMembers)),
            ),
      ),
    );

/** The title of a board that a server has named, with few of its members: the same as that of the stored one. */
export const useTitleOfFound = (board: (Titled & {id?: string}) | undefined, recentMembers: People): string =>
  useObserved(
    () =>
      from(board?.id ? BoardsDao.getSingleBoard(board.id) : []).pipe(
        switchMap(stored => (stored ? observeTitle(stored) : of(getTitleName(board, [], recentMembers)))),
      ),
    [board?.id],
  ) ?? '';
