import {TurboModuleRegistry, type TurboModule} from 'react-native';

interface Networking extends TurboModule {
  clearCookies(callback: (wereDeleted: boolean) => void): void;
}

/**
 * Deletes all cookies that servers have set. Otherwise, iOS and Android would add them to some later requests,
 * such as those of web sockets, even if another user has signed in. On iOS, cookies come with pictures and
 * downloads, on Android with the web page of a company sign-in.
 */
export const clearCookies = () => TurboModuleRegistry.get<Networking>('Networking')?.clearCookies(() => {});
