import {formOf, taskBody, type TaskForm} from './taskForm';

const before = {
  id: 't1',
  title: 'Buy cake',
  content: 'Two',
  assignTo: ['u-gone'],
  watchers: ['u-mira', 'u-gone'],
  dOn: 1_800_000_000_000,
  priority: '99',
  status: '10',
};
const loaded = {...formOf(before), watchers: [{id: 'u-mira'}, {id: 'u-gone'}]};
const body = (changes: Partial<TaskForm>) =>
  taskBody({...loaded, ...changes}, before, new Set(Object.keys(changes) as (keyof TaskForm)[]));

test('an untouched task goes out as it came', () =>
  expect(body({})).toEqual({
    title: 'Buy cake',
    dOn: 1_800_000_000_000,
    status: '10',
    content: 'Two',
    watchers: ['u-mira', 'u-gone'],
  }));

test('what the user has emptied goes out empty', () =>
  expect(
    body({assignee: undefined, taskDetail: ' ', watchers: [], dueDate: {date: '', time: ''}}),
  ).toMatchObject({assignTo: [], content: '', watchers: [], dOn: ''}));

test('a task belongs to a table of a workspace', () => {
  const [workspace, table] = [{id: 'w1'}, {id: 'b1'}] as any[];
  expect(body({workspace, table})).toMatchObject({
    poc: {resourceId: 'b1', resourceType: 'board', wsId: 'w1', boardId: 'b1'},
    isObc: true,
    wsId: 'w1',
  });
});
