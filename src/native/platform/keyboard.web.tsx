/** Browsers keep content above the keyboard themselves. */
export {ScrollView as KeyboardAwareScrollView, View as KeyboardAvoidingView} from 'react-native';
export {Fragment as KeyboardProvider} from 'react';
