import type {ComponentType} from 'react';
import type {ScrollViewProps, StyleProp, TextStyle} from 'react-native';

/**
 * Replaces an element that React Native exports, so that all screens and libraries use the new one. React no
 * longer supports default props for this.
 */
function replace<Props>(element: string, wrap: (Original: ComponentType<Props>) => ComponentType<Props>) {
  const framework = require('react-native');
  const original = framework[element];
  const replaced = Object.assign(wrap(original), original); // also copies static fields, such as `TextInput.State`
  Object.defineProperty(framework, element, {configurable: true, enumerable: true, get: () => replaced});
}

/** Gives every `Text` or `TextInput` a base style, also those of libraries. Their own styles override it. */
export const setBaseStyle = (element: 'Text' | 'TextInput', base: TextStyle) =>
  replace<{style?: StyleProp<TextStyle>}>(element, Original => props => (
    <Original {...props} style={[base, props.style]} />
  ));

/**
 * Lets buttons in scroll views and lists get the first tap after typing. By default, React Native uses it only
 * to close the keyboard, and Android 10 and older ignore it even if the keyboard is closed already. If scroll
 * views are nested, the outermost one decides.
 */
export const letFirstTapsThrough = () =>
  replace<ScrollViewProps>('ScrollView', Original => ({keyboardShouldPersistTaps = 'handled', ...props}) => (
    <Original {...props} keyboardShouldPersistTaps={keyboardShouldPersistTaps} />
  ));
