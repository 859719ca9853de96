import {useContext} from 'react';
import type {KeyboardAvoidingViewProps} from 'react-native';
import {HeaderHeightContext} from '@react-navigation/elements';
import {SafeAreaFrameContext} from 'react-native-safe-area-context';
import {KeyboardAvoidingView} from '@/platform/keyboard';

/**
 * Makes the content of a screen smaller while the keyboard is open, so that the keyboard doesn't cover it. Its
 * parent must begin at the top of the screen. The `SafeAreaView` of the screen belongs around it, because the
 * keyboard covers the bar at the bottom of the screen.
 */
export function KeyboardAwareContainer(props: KeyboardAvoidingViewProps) {
  const headerHeight = useContext(HeaderHeightContext) ?? 0; // includes the status bar
  const top = useContext(SafeAreaFrameContext)?.y ?? 0; // the height of the offline banner while it is shown
  return <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top + headerHeight} {...props} />;
}
