/**
 * Keeps content above the keyboard on Android and iOS. Android no longer does this by itself.
 *
 * The library is newer than the version that Expo suggests. With the older version, an empty space stayed on
 * the screen after a window of the system, such as a permission dialog, had closed the keyboard.
 */
export {
  KeyboardAvoidingView,
  KeyboardAwareScrollView,
  KeyboardProvider,
} from 'react-native-keyboard-controller';
