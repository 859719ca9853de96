import {TextInput} from 'react-native';

/** The text field that has the cursor, if one has. */
export const focusedField = (): unknown => TextInput.State.currentlyFocusedInput();
