import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {TaskRecord} from '@/lib/tasks';

export const openListedTask = (task: TaskRecord) =>
  navigate(ROUTE_NAMES.TASK_DETAILS, {taskId: task.id, task});
