import {useCallback, useEffect, useState} from 'react';
import {useDispatch, useSelector} from 'react-redux';
import {useBackOnline} from '@/components/useBackOnline';
import {useChange} from '@/components/useChange';
import {useMinute} from '@/components/useMinute';
import {readTasks, type TaskRecord} from '@/lib/tasks';
import {taskActions} from '@/store/actions/tasks';
import type {RootState} from '@/store/rootReducer';

/** Shown if the task was deleted or the user has lost access to it. */
export const TASK_GONE = 'You can no longer open this task';

/**
 * Loads a task when its screen opens, and then every minute while the screen is in front, because the server
 * doesn't report changes made by others.
 */
export function useTask(
  id: string | undefined,
  isInFront: () => boolean,
  onLoad: (task: TaskRecord) => void,
) {
  const dispatch = useDispatch();
  const [hasFailed, setFailed] = useState(false);
  const [isGone, setGone] = useState(false);
  const load = useCallback(() => {
    if (!id) return;
    setFailed(false);
    const ended = (outcome: string) => setFailed(outcome !== 'done');
    const received = (task: TaskRecord) => {
      setGone(false);
      onLoad(readTasks([task])[0]);
    };
    const refused = ({status}: {status?: number}) => {
      if (status !== 404) return;
      setGone(true);
      // loads the list without this task, so that the calendar no longer shows it
      dispatch(taskActions.getAllTasks());
    };
    dispatch(taskActions.getTaskDetails({id, isQuiet: true}, received, refused, ended));
  }, [dispatch, id, onLoad]);
  useEffect(load, [load]);

  const taskEdited = useSelector(({meetingsReducer}: RootState) => meetingsReducer.taskEdited);
  useChange(taskEdited, load);
  useChange(useMinute(), () => {
    if (!isGone && isInFront()) load();
  });
  useBackOnline(() => {
    if (hasFailed) load();
  });
  return {hasFailed, isGone, load};
}
