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
  ['a direct chat by the other person, whoever comes first', direct, [me, bo], [], 'Bo Lee'],
  ['also when the chat has a name', {...direct, name: 'Old'}, [bo, me], [], 'Bo Lee'],
  ['a direct chat with somebody who has no name yet', direct, [eve], [], 'eve@acme.test'],
  ['a group by its name', {...group, name: ' Crew &amp; co '}, [me, bo], [bo], 'Crew & co'],
  ['a group without one by the others, in a fixed order', group, [cai, me, bo], [cai], 'Bo, Wu'],
  ['the same whoever wrote last', group, [bo, cai, me], [me, bo], 'Bo, Wu'],
  [
    'one more',
    {...group, membersCount: 5},
    [eve, dot, bo, cai, me],
    [eve],
    'Bo, Dot, eve@acme.test and 1 other',
  ],
  ['many more', {...group, membersCount: 46}, [dot, bo, cai, me], [], 'Bo, Dot, Wu and 42 others'],
  ['a group that was left', {...group, isMember: false}, [dot, bo, cai], [], 'Bo, Dot, Wu'],
  ['a group of two in full', {...group, membersCount: 2}, [me, bo], [], 'Bo Lee'],
  ['the recent members while the others are unknown', group, [], [cai, bo], 'Bo, Wu'],
  ['nobody else', {...group, membersCount: 1}, [me], [me], 'Ada Byron'],
  ['nothing while nobody is known', group, [], [], ''],
])('the title names %s', (_, board, members, recentMembers, title) => {
  expect(getTitleName(board, members, recentMembers)).toBe(title);
});
