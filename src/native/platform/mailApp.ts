import {startActivityAsync} from 'expo-intent-launcher';
import {Linking} from 'react-native';
import {isAndroid, isIOS} from './flags';

const NEW_TASK = 0x10000000;

/** Opens the phone's mail app at its inbox; without one nothing happens. */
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
    // The user knows the way to their mails.
  }
}
