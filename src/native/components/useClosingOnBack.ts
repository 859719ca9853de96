import {useEffect} from 'react';
import {BackHandler} from 'react-native';
import {isAndroid} from '@/platform/flags';

/** Android's back key closes what is open over a screen, before it leaves the screen. */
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
