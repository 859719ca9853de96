import {hide, preventAutoHideAsync, setOptions} from 'expo-splash-screen';

/** When the app started. The entry file loads this module before all others. */
export const startedAt = Date.now();

// Must be called while the app is loading. Later, the system would have hidden the splash screen itself.
preventAutoHideAsync().catch(() => {});
setOptions({fade: true});

/** Fades out the system's splash screen. */
export const hideBootScreen = () => hide();
