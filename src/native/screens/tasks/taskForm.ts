import type {Person} from '@/components/people/person';
import type {Boards, Workspaces} from '@/database';
import {getPriority, getStatus, type ShownCode, type TaskRecord} from '@/lib/tasks';
import {dueMoment, dueOf} from './dueTimes';

/** A day, and the text of the time picked for it; both empty once cleared. */
export interface DueDate {
  date: Date | number | string;
  time?: string;
}

/** What the editor holds of a task. */
export interface TaskForm {
  taskTitle: string;
  taskDetail: string;
  workspace?: Workspaces;
  table?: Boards;
  watchers: readonly Person[];
  assignee?: Person;
  priority?: ShownCode;
  status?: ShownCode;
  dueDate?: DueDate;
}

/** What a task says by itself; its people have to be looked up. */
export const formOf = ({title, content, dOn, priority, status}: TaskRecord): TaskForm => ({
  taskTitle: title ?? '',
  taskDetail: content ?? '',
  watchers: [],
  priority: getPriority(priority),
  status: getStatus(status),
  dueDate: dOn ? dueOf(dOn) : undefined,
});

function placeOf({workspace, table}: TaskForm) {
  if (!workspace) return undefined;
  const wsId = workspace.id;
  const poc = table
    ? {resourceId: table.id, resourceType: 'board', wsId, boardId: table.id}
    : {resourceId: wsId, resourceType: 'ws', wsId};
  return {poc, isObc: true, wsId};
}

const idsOf = (people: readonly Person[]) => people.map(({id}) => id).filter(Boolean);

/**
 * The task as it is sent: its title, and what the user has touched. The server keeps every field that is left out, also
 * as others have changed it since.
 */
export function taskBody(
  form: TaskForm,
  before: TaskRecord,
  touched: ReadonlySet<keyof TaskForm>,
): TaskRecord {
  const {taskTitle, taskDetail, assignee, dueDate, priority, status, watchers} = form;
  /** Of what was empty before, nothing is to be told as long as it is. */
  const isChanged = (field: keyof TaskForm, value: string | string[], old?: string | string[]) =>
    touched.has(field) && (value.length > 0 || !!old?.length);
  const assignTo = idsOf(assignee ? [assignee] : []);
  const watcherIds = idsOf(watchers);
  return {
    title: taskTitle,
    ...placeOf(form),
    ...(isChanged('assignee', assignTo, before.assignTo) && {assignTo}),
    ...(touched.has('dueDate') && dueDate && {dOn: dueMoment(dueDate) as TaskRecord['dOn']}),
    ...(touched.has('priority') && priority && {priority: priority.value}),
    ...(touched.has('status') && status && {status: status.value}),
    ...(isChanged('taskDetail', taskDetail, before.content) && {content: taskDetail.trim()}),
    ...(isChanged('watchers', watcherIds, before.watchers) && {watchers: watcherIds}),
  };
}
