import {requireNativeModule} from 'expo';

/** The app's own native module in `modules/headphones`. */
const native = requireNativeModule<{
  addListener(event: 'onDisconnect', listener: () => void): void;
}>('Headphones');

/** Calls `listener` when the headphones are unplugged or disconnected. */
export const onHeadphonesGone = (listener: () => void) => native.addListener('onDisconnect', listener);
