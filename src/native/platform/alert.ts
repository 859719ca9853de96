import {Alert, type AlertButton, type AlertOptions} from 'react-native';

/** Shows a system dialog with up to three buttons. */
export const showAlert = (title: string, message?: string, buttons?: AlertButton[], options?: AlertOptions) =>
  Alert.alert(title, message, buttons, options);
