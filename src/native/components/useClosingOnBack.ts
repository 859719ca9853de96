import {useEffect} from 'react';
import {BackHandler} from 'react-native';
import {isAndroid} from '@/platform/flags';

/** Lets Android's back button close something that is open on a screen, instead of leaving the screen. */
export function useClosingOnBack(isOpen: boolean, setOpen: (isOpen: boolean) => void) {
  useEffect(() => {
    if (!isOpen || !isAndroid) return;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      setOpen(false);
      return true;
    });
    return () => subscription.remove();
  }, [isOpen, setOpen]);
}
