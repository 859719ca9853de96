import {showAlert} from '@/platform/alert';
import {isIOS} from '@/platform/flags';
import {openSystemSettings} from '@/platform/systemSettings';

export const showMicrophoneAlert = () => showPermissionsAlert('microphone', 'Microphone');

/**
 * Tells the user how to allow a permission that they have denied. `setting` is its name in the system's
 * settings.
 */
export function showPermissionsAlert(what: string, setting: string) {
  const text =
    `It seems you denied the access for ${what} earlier, ` +
    `To enable access tap Settings and turn on ${setting}`;
  const [title, message] = isIOS ? [text, ''] : ['', text];
  showAlert(title, message, [
    {text: 'Cancel', style: 'cancel'},
    {text: 'Settings', onPress: () => void openSystemSettings()},
  ]);
}
