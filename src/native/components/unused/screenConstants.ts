import {Dimensions} from 'react-native';
import {showToast} from '@/lib/toast';
import {isIOS} from '@/platform/flags';

let atFirst: {width: number; height: number} | undefined;
const windowAtFirst = () => (atFirst ??= Dimensions.get('window'));

/**
 * No screen uses these constants yet. The screen size is read only once, so it doesn't change when the phone
 * is turned.
 */
export const screenConstants = {
  get ScreenWidth() {
    return windowAtFirst().width;
  },
  get ScreenHeight() {
    return windowAtFirst().height;
  },
  isIOS,
  Colors: {darkergray: '#617080', overlay_bright: 'rgba(250, 250, 250, 0.70)'},
  showToastMessage: (text: string) => showToast(text, 'long'),
};
