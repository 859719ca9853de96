import {signIn} from '../../../../test/signIn';
import {getTitleName} from './boardTitle';

const me = {id: 'me', fN: 'Ada', lN: 'Byron'};
const bo = {id: 'bo', fN: 'Bo', lN: 'Lee'};
const cai = {id: 'cai', fN: '', lN: 'Wu'};
const dot = {id: 'dot', fN: 'Dot', lN: 'Hart'};
const eve = {id: 'eve', emailId: 'eve@acme.test'};
const direct = {type: 'directChat', membersCount: 2};
const group = {type: 'groupChat', membersCount: 3};

beforeAll(() => signIn('me'));

test.each([
  ['a direct chat is the other person, in any order of members', direct, [me, bo], [], 'Bo Lee'],
  ['a direct chat with a name is still the other person', {...direct, name: 'Old'}, [bo, me], [], 'Bo Lee'],
  ['a direct chat with a person without a name is their e-mail address', direct, [eve], [], 'eve@acme.test'],
  ['a group is its name', {...group, name: ' Crew &amp; co '}, [me, bo], [bo], 'Crew & co'],
  ['a group without a name is the other members, sorted by name', group, [cai, me, bo], [cai], 'Bo, Wu'],
  ['a group keeps its title if somebody else wrote last', group, [bo, cai, me], [me, bo], 'Bo, Wu'],
  [
    'a group of five counts one more member',
    {...group, membersCount: 5},
    [eve, dot, bo, cai, me],
    [eve],
    'Bo, Dot, eve@acme.test and 1 other',
  ],
  [
    'a large group counts the other members',
    {...group, membersCount: 46},
    [dot, bo, cai, me],
    [],
    'Bo, Dot, Wu and 42 others',
  ],
  [
    'a group that the user has left has all its members',
    {...group, isMember: false},
    [dot, bo, cai],
    [],
    'Bo, Dot, Wu',
  ],
  [
    'a group of two is the full name of the other member',
    {...group, membersCount: 2},
    [me, bo],
    [],
    'Bo Lee',
  ],
  ['a group without stored members is its recent members', group, [], [cai, bo], 'Bo, Wu'],
  ['a group of one is the user', {...group, membersCount: 1}, [me], [me], 'Ada Byron'],
  ['a group without known members is empty', group, [], [], ''],
])('the title of %s', (_, board, members, recentMembers, title) => {
  expect(getTitleName(board, members, recentMembers)).toBe(title);
});
