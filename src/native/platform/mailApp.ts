import {startActivityAsync} from 'expo-intent-launcher';
import {Linking} from 'react-native';
import {isAndroid, isIOS} from './flags';

const NEW_TASK = 0x10000000;

/** Opens the inbox in the phone's e-mail app. Does nothing if there is no such app. */
export async function openMailApp(): Promise<void> {
  try {
    if (isIOS) await Linking.openURL('message://');
    if (isAndroid) {
      await startActivityAsync('android.intent.action.MAIN', {
        category: 'android.intent.category.APP_EMAIL',
        flags: NEW_TASK,
      });
    }
  } catch {
    // The phone has no e-mail app, or it can't be opened.
  }
}
