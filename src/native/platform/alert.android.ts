import {Alert, AppState, type AlertButton, type AlertOptions} from 'react-native';

type Dialog = [title: string, message?: string, buttons?: AlertButton[], options?: AlertOptions];

/** Android has room for one dialog: the next one would take it away unanswered. The first of these is on the screen. */
const dialogs: Dialog[] = [];
let latest: object | undefined;

function showFirst() {
  const [dialog] = dialogs;
  // What is shown while the app is away never appears.
  if (!dialog || AppState.currentState !== 'active') return;
  const [title, message, buttons = [{text: 'OK'}], options] = dialog;
  const showing = (latest = {});
  const end = (callback?: () => void) => {
    if (dialog !== dialogs[0]) return;
    dialogs.shift();
    showFirst();
    callback?.();
  };
  Alert.alert(
    title,
    message,
    buttons.map(button => ({...button, onPress: () => end(button.onPress)})),
    {
      ...options,
      // Where only a button ends it, it went with the app's screen, and returns with that.
      onDismiss: () => showing === latest && options?.cancelable && end(options.onDismiss),
    },
  );
}

// Nothing tells whether a dialog outlived the app's absence: showing it again takes the place of the old one.
AppState.addEventListener('change', state => {
  if (state === 'active') showFirst();
});

/** The system's dialog with up to three buttons. Each is answered, one after the other. */
export function showAlert(...dialog: Dialog) {
  const [title, message] = dialog;
  // A second tap, before the first dialog has appeared: it asks or tells the same.
  const asked = dialogs.findIndex(other => other[0] === title && other[1] === message);
  const place = asked < 0 ? dialogs.length : asked;
  dialogs[place] = dialog;
  if (place === 0) showFirst();
}
