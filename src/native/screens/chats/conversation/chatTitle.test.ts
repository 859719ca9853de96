import {signIn} from '../../../../../test/signIn';
import {getTitleName} from './chatTitle';

const me = {id: 'me', fN: 'Ada', lN: 'Byron'};
const bo = {id: 'bo', fN: 'Bo', lN: 'Lee'};
const cai = {id: 'cai', fN: '', lN: 'Wu'};
const dot = {id: 'dot', fN: 'Dot', lN: 'Hart'};
const nameless = {id: 'x'};
const direct = {type: 'directChat', membersCount: 2};
const group = {type: 'groupChat', membersCount: 3};

beforeAll(() => signIn('me'));

test.each([
  ['a direct chat by the other person, whoever comes first', direct, [me, bo], [], 'Bo Lee'],
  ['also when the chat has a name', {...direct, name: 'Old'}, [bo, me], [], 'Bo Lee'],
  ['a direct chat whose members hold only the other person', direct, [bo], [], 'Bo Lee'],
  ['a group by its name', {...group, name: 'Crew'}, [me, bo], [bo], 'Crew'],
  ['a small group by its recent members, the user included', group, [me, bo, cai], [bo, me], 'Bo, Ada'],
  ['in full while the members are unknown', group, [], [bo, cai], 'Bo Lee, Wu'],
  [
    'a big group with the number of the others',
    {...group, membersCount: 6},
    [me, bo, cai, dot, me, me],
    [bo, cai, dot],
    'Bo, Wu, Dot and 3 others',
  ],
  ['without a separator at the end', group, [me, bo, cai], [bo, nameless], 'Bo'],
  ['nothing while nobody is known', group, [], [], ''],
])('the title names %s', (_, board, members, recentMembers, title) => {
  expect(getTitleName(board, members, recentMembers)).toBe(title);
});
