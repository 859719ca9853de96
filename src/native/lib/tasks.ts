import {dayOf, type CalendarDay} from './days';
import {momentOf, objectsOf, withTexts} from './fromOthers';

/**
 * A task in the server's format. Any field can be missing. Pass tasks from a response through `readTasks`,
 * because fields can also be invalid.
 */
export interface TaskRecord {
  id?: string;
  /** The task's id in search results. */
  contentId?: string;
  title?: string;
  content?: string;
  /** The ids of the people who have to do the task. Only the first one is used. */
  assignTo?: string[];
  watchers?: string[];
  dOn?: number | string;
  priority?: string;
  status?: string;
  type?: string;
  wsId?: string;
  /** Where the task belongs: a workspace, or a table in it. Only a table has a `boardId`. */
  poc?: {boardId?: string};
}

/** Reads tasks from a response. Invalid fields are removed. */
export const readTasks = (received: unknown): TaskRecord[] =>
  (objectsOf<TaskRecord>(received) ?? []).map(task => ({
    ...withTexts<TaskRecord>(task, ['title', 'content']),
    assignTo: idsOf(task.assignTo),
    watchers: idsOf(task.watchers),
    poc: withTexts<NonNullable<TaskRecord['poc']>>(task.poc, ['boardId']),
  }));
const idsOf = (received: unknown) =>
  Array.isArray(received) ? received.filter(id => typeof id === 'string') : undefined;

export interface TaskCode {
  id: string;
  title: string;
  /** The value that is sent to the server. */
  value: string;
  color: string;
}

export const TaskPriority: readonly TaskCode[] = [
  {id: 'high', title: 'High', value: '30', color: '#D9435F'},
  {id: 'medium', title: 'Medium', value: '20', color: '#2B75E4'},
  {id: 'low', title: 'Low', value: '10', color: '#04B462'},
];
export const TaskStatus: readonly TaskCode[] = [
  {id: 'open', title: 'Open', value: '10', color: '#FABE0A'},
  {id: 'inProgress', title: 'In Progress', value: '20', color: '#784BD1'},
  {id: 'onHold', title: 'On hold', value: '30', color: '#3C4043'},
  {id: 'completed', title: 'Completed', value: '40', color: '#04B462'},
];

export type ShownCode = Omit<TaskCode, 'id'>;

const find =
  (table: readonly TaskCode[]) =>
  (code?: string): ShownCode | undefined => {
    const row = table.find(({value}) => value === code);
    return row && {title: row.title, color: row.color, value: row.value};
  };
export const getPriority = find(TaskPriority);
export const getStatus = find(TaskStatus);
export const isCompleted = ({status}: TaskRecord) => status === '40';

export const taskId = (task?: TaskRecord) => task?.id ?? task?.contentId;

const DAY_MS = 24 * 60 * 60 * 1000;

type Due = number | string | Date | null | undefined;

/**
 * Whether the task is due on a day without a time. This is stored as midnight UTC, and means the same day in
 * every time zone.
 */
export const isWholeDay = (due: Due) => (momentOf(due || undefined) ?? NaN) % DAY_MS === 0;

export function dueDay(due: Due): CalendarDay | undefined {
  const moment = momentOf(due || undefined);
  if (moment === undefined) return undefined;
  return isWholeDay(moment) ? new Date(moment).toISOString().slice(0, 10) : dayOf(moment);
}

/** Returns the due day in the format "25/12/2026". */
export const dueDayText = (due: Due): string => (dueDay(due) ?? '').split('-').reverse().join('/');
