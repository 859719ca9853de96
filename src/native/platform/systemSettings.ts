import {Linking} from 'react-native';
import {isWeb} from './flags';

/** Opens this app's page in the system settings. A browser has none: there, the address bar has it. */
export async function openSystemSettings() {
  if (!isWeb) await Linking.openSettings();
}
