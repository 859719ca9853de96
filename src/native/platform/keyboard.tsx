/** Makes room for the keyboard on Android and iOS. Android no longer does this by itself. */
export {KeyboardAvoidingView, KeyboardProvider} from 'react-native-keyboard-controller';
