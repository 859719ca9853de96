import {setCurrentUserSource} from '@/lib/currentUser';
import {listedMembers, threadTitle, type Person} from './threadTitle';

const person = (id: string, fN: string | null, lN = ''): Person => ({
  id,
  fN: fN!,
  lN,
  emailId: '',
  icon: '',
  color: '',
});
const max = person('me', 'Max', 'Moe');
const ann = person('a', 'Ann', 'Lee');
const bob = person('b', 'Bob', 'Ray');
const eve = person('e', null, 'Ewing');

beforeAll(() => setCurrentUserSource({getUserId: () => 'me'}));

test.each([
  ['directChat', 'A name', 2, [max, ann], 'Ann Lee'],
  ['directChat', '', 2, [ann], 'Ann Lee'],
  ['groupChat', ' Lunch ', 9, [max, ann], 'Lunch'],
  ['groupChat', '', 3, [max, ann, eve], 'Max, Ann, Ewing'],
  ['groupChat', ' ', 7, [max, ann, bob], 'Max, Ann, Bob and 4 others'],
  ['groupChat', '', 4, [max, ann, bob, eve], 'Max, Ann, Bob, Ewing'],
  ['groupChat', '', 2, [bob], 'Bob Ray'],
  ['discussion', 'Ops', 30, [max], 'Ops'],
])('a %s named "%s" with %d members', (type, name, membersCount, members, title) => {
  expect(threadTitle({type, name, membersCount, isMember: true}, members)).toBe(title);
});

test('who has left a group is no longer in its title', () => {
  const board = {type: 'groupChat', name: '', membersCount: 2, isMember: false};
  expect(threadTitle(board, listedMembers(board, [max, ann, bob]))).toBe('Ann, Bob');
});
