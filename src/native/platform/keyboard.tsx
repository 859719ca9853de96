/** Android no longer makes room for the keyboard by itself: this follows it on both systems. */
export {KeyboardAvoidingView, KeyboardProvider} from 'react-native-keyboard-controller';
