import {TextInput} from 'react-native';

/** Returns the focused text field, if there is one. */
export const focusedField = (): unknown => TextInput.State.currentlyFocusedInput();
