import {hide, preventAutoHideAsync, setOptions} from 'expo-splash-screen';

/** The entry loads this before all else. */
export const startedAt = Date.now();

// Called while the app loads: later, the system would have taken the picture away by itself.
preventAutoHideAsync().catch(() => {});
setOptions({fade: true});

/** Fades out the picture that the system shows while the app starts. */
export const hideBootScreen = () => hide();
