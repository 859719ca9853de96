import {Linking} from 'react-native';
import {isWeb} from './flags';

/** Opens this app's page in the system settings. Does nothing in browsers. */
export async function openSystemSettings() {
  if (!isWeb) await Linking.openSettings();
}
