import {newId} from './ids';
import type {Person, Task} from './types';

/** A task that somebody gives to themselves. */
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

/** What is due on a day without a time has until its end. */
export function isOverdue(task: Task): boolean {
  const due = Number(task.dOn);
  return due > 0 && isToDo(task) && due + (due % DAY_MS === 0 ? DAY_MS : 0) < Date.now();
}
