import {settingsBody, withRight} from './settingsChange';

test('a change sends all that the workspace has, and nothing made up', () => {
  const named = {all: 'members', roles: ['wsadmin'], members: [{id: 'a', fN: 'Ann'}, 'b']} as any;
  const stored = {type: 'open', settings: {whoCanCreateBoard: named}};
  expect(settingsBody(withRight(stored, 'whoCanInviteUsers', true))).toEqual({
    type: 'open',
    settings: {
      whoCanCreateBoard: {all: false, roles: ['wsadmin'], members: ['a', 'b']},
      whoCanInviteUsers: {all: true, roles: [], members: []},
    },
  });
});
