import {useEffect} from 'react';
import {useSelector} from 'react-redux';
import {toastRef} from '@/lib/toast';
import {toastDuration, toastGravity} from '@/platform/toast';
import type {RootState} from '@/store/rootReducer';

/** Shows what tasks and failed requests have to tell, whichever screen is open. */
export function ToastMessages() {
  const message = useSelector((state: RootState) => state.common.toastMessage);
  useEffect(() => {
    if (message?.detail) {
      toastRef.current?.showWithGravity(message.detail, toastDuration.long, toastGravity.center);
    }
  }, [message]);
  return null;
}
