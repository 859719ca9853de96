import {floatingMenuItems, openedAtOnce} from './floatingMenuItems';

const filtered = (id: string) => ({queryItem: {id}});

test.each([
  ['Messages', undefined, 'all', 'Chat, Discussion'],
  ['Messages', filtered('everything'), 'chats', 'Chat'],
  ['Messages', filtered('starred'), 'all', undefined],
  ['DiscussionRooms', undefined, 'rooms', 'Discussion, Workspace'],
  ['DiscussionRooms', undefined, 'chats', ''],
  ['Events', undefined, 'chats', 'Schedule a meeting, Create a task'],
  ['Tasks', undefined, 'all', ''],
  ['WORKSPACE_LIST', undefined, 'all', undefined],
  ['Profile', undefined, 'all', undefined],
] as const)('on %s with %o, segment %s: %s', (name, params, segment, texts) => {
  expect(
    floatingMenuItems({name, params}, segment)
      ?.map(({text}) => text)
      .join(', '),
  ).toBe(texts);
});

test('with one kind of thread on the screen the button makes that kind at once', () => {
  expect(openedAtOnce('Messages', 'all')).toBeUndefined();
  expect(openedAtOnce('Messages', 'chats')?.text).toBe('Chat');
  expect(openedAtOnce('Messages', 'rooms')?.text).toBe('Discussion');
  expect(openedAtOnce('Events', 'chats')).toBeUndefined();
});
