import {AccessibilityInfo} from 'react-native';
import {isIOS} from './flags';

let isOn = false;
if (isIOS) {
  const changed = (isNowOn: boolean) => void (isOn = isNowOn);
  void AccessibilityInfo.isScreenReaderEnabled().then(changed);
  AccessibilityInfo.addEventListener('screenReaderChanged', changed);
}

/** Returns whether this is an iPhone whose screen reader is on. */
export const isVoiceOverOn = () => isOn;
