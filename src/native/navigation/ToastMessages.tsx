import {useEffect} from 'react';
import {useSelector} from 'react-redux';
import {showToast} from '@/lib/toast';
import type {RootState} from '@/store/rootReducer';

/** Shows messages from sagas and from failed requests as toasts, whichever screen is open. */
export function ToastMessages() {
  const message = useSelector((state: RootState) => state.common.toastMessage);
  useEffect(() => {
    if (message?.detail) showToast(message.detail, 'long');
  }, [message]);
  return null;
}
