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
