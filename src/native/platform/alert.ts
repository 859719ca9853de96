import {Alert, type AlertButton} from 'react-native';

/** The system's dialog with up to three buttons. */
export const showAlert = (title: string, message?: string, buttons?: AlertButton[]) =>
  Alert.alert(title, message, buttons);
