import {newId} from './ids';
import type {Person, Task} from './types';

/** Creates a task that the user assigns to themselves. */
export const newTask = (me: Person, title: string, now: number): Task => ({
  id: `t${newId()}`,
  accountId: me.accountId,
  title,
  content: '',
  ownerId: me.id,
  assignTo: [me.id],
  watchers: [],
  dOn: '',
  priority: '20',
  status: '10',
  type: 'task',
  wsId: me.accountId,
  createdOn: now,
  changedAt: now,
});

const DAY_MS = 24 * 60 * 60 * 1000;
const COMPLETED = '40';

export const isToDo = ({status}: Task) => status !== COMPLETED;

/**
 * Whether the task is unfinished and past its due time. Without a time of day it is due at the end of its
 * day.
 */
export function isOverdue(task: Task): boolean {
  const due = Number(task.dOn);
  return due > 0 && isToDo(task) && due + (due % DAY_MS === 0 ? DAY_MS : 0) < Date.now();
}
