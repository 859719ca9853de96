import {TurboModuleRegistry, type TurboModule} from 'react-native';

interface Networking extends TurboModule {
  clearCookies(callback: (wereDeleted: boolean) => void): void;
}

/**
 * Deletes all cookies that servers have set. On iOS they come with pictures and downloads, on Android with the
 * web page of a company sign-in. Both systems add them to later requests, such as those of web sockets.
 */
export const clearCookies = () => TurboModuleRegistry.get<Networking>('Networking')?.clearCookies(() => {});
