import {Dimensions} from 'react-native';
import {platformToast, toastDuration, toastGravity} from '@/platform/toast';

/** The window's size at the start; a rotation doesn't change it. */
export const {width: ScreenWidth, height: ScreenHeight} = Dimensions.get('window');

export {isIOS} from '@/platform/flags';

export const Colors = {
  darkergray: '#617080',
  overlay_bright: 'rgba(250, 250, 250, 0.70)',
} as const;

export const showToastMessage = (text: string) =>
  platformToast.showWithGravity(text, toastDuration.long, toastGravity.center);
