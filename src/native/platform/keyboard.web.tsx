/** Browsers make room for the keyboard themselves. */
export {View as KeyboardAvoidingView} from 'react-native';
export {Fragment as KeyboardProvider} from 'react';
