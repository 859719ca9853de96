import {FullWindowOverlay} from 'react-native-screens';
import {isIOS} from './flags';

/** Draws above everything, open modals included. */
export function WindowOverlay({children}: {children: React.ReactNode}) {
  return isIOS ? <FullWindowOverlay>{children}</FullWindowOverlay> : children;
}
