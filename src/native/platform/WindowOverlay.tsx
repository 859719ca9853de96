import {FullWindowOverlay} from 'react-native-screens';
import {isIOS} from './flags';

/** Shows its children above everything else, also above open modals. */
export function WindowOverlay({children}: {children: React.ReactNode}) {
  return isIOS ? <FullWindowOverlay>{children}</FullWindowOverlay> : children;
}
