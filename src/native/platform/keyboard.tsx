/**
 * Keeps content above the keyboard on Android and iOS. Android no longer does this by itself.
 *
 * The library is newer than the version that Expo suggests. With that one, an empty space stayed on the
 * screen when a window of the system had closed the keyboard, such as a permission dialog.
 */
export {
  KeyboardAvoidingView,
  KeyboardAwareScrollView,
  KeyboardProvider,
} from 'react-native-keyboard-controller';
