import {useCallback, useEffect, useState} from 'react';
import {useDispatch, useSelector} from 'react-redux';
import {useBackOnline} from '@/components/useBackOnline';
import {useChange} from '@/components/useChange';
import {useMinute} from '@/components/useMinute';
import {readTasks, type TaskRecord} from '@/lib/tasks';
import {taskActions} from '@/store/actions/tasks';
import type {RootState} from '@/store/rootReducer';

/** It was deleted, or the user has no longer anything to do with it. */
export const TASK_GONE = 'You can no longer open this task';

/** Loads a task, and again every minute as long as its screen is in front: nobody tells of what others change. */
export function useTask(id: string | undefined, isInFront: () => boolean, take: (task: TaskRecord) => void) {
  const dispatch = useDispatch();
  const [hasFailed, setFailed] = useState(false);
  const [isGone, setGone] = useState(false);
  const load = useCallback(() => {
    if (!id) return;
    setFailed(false);
    const ended = (outcome: string) => setFailed(outcome !== 'done');
    const received = (task: TaskRecord) => {
      setGone(false);
      take(readTasks([task])[0]);
    };
    const refused = ({status}: {status?: number}) => {
      if (status !== 404) return;
      setGone(true);
      dispatch(taskActions.getAllTasks()); // the calendar still lists it
    };
    dispatch(taskActions.getTaskDetails({id}, received, refused, ended));
  }, [dispatch, id, take]);
  useEffect(load, [load]);

  const taskEdited = useSelector(({meetingsReducer}: RootState) => meetingsReducer.taskEdited);
  useChange(taskEdited, load);
  useChange(useMinute(), () => {
    // Without a connection each look would end in a message.
    if (!hasFailed && isInFront()) load();
  });
  useBackOnline(() => {
    if (hasFailed) load();
  });
  return {hasFailed, isGone, load};
}
