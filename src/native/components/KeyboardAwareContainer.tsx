import {useContext} from 'react';
import type {KeyboardAvoidingViewProps} from 'react-native';
import {HeaderHeightContext} from '@react-navigation/elements';
import {KeyboardAvoidingView} from '@/platform/keyboard';

/** Keeps a screen's content clear of the keyboard. */
export function KeyboardAwareContainer(props: KeyboardAvoidingViewProps) {
  const headerHeight = useContext(HeaderHeightContext) ?? 0; // the status bar included
  return <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={headerHeight} {...props} />;
}
