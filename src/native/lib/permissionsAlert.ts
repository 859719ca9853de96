import {showAlert} from '@/platform/alert';
import {isIOS} from '@/platform/flags';
import {openSystemSettings} from '@/platform/systemSettings';

/** For what listens or records. */
export const showMicrophoneAlert = () => showPermissionsAlert('microphone', 'Microphone');

/** Tells a user who once refused a permission how to allow it: `setting` is the switch to turn on. */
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
