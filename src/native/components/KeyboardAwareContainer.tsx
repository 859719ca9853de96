import {useContext} from 'react';
import type {KeyboardAvoidingViewProps} from 'react-native';
import {HeaderHeightContext} from '@react-navigation/elements';
import {SafeAreaFrameContext} from 'react-native-safe-area-context';
import {KeyboardAvoidingView} from '@/platform/keyboard';

/** Keeps a screen's content clear of the keyboard. */
export function KeyboardAwareContainer(props: KeyboardAvoidingViewProps) {
  const headerHeight = useContext(HeaderHeightContext) ?? 0; // the status bar included
  const top = useContext(SafeAreaFrameContext)?.y ?? 0; // lower while the app is offline
  return <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top + headerHeight} {...props} />;
}
