import type {ComponentType} from 'react';
import type {StyleProp, TextStyle} from 'react-native';

/**
 * Gives every `Text` or `TextInput` a base style, also those of libraries. Their own styles override it.
 * React no longer supports default props for this, so React Native's export is replaced by a component with
 * the style.
 */
export function setBaseStyle(element: 'Text' | 'TextInput', base: TextStyle) {
  const framework = require('react-native');
  const Original: ComponentType<{style?: StyleProp<TextStyle>}> = framework[element];
  const Styled = (props: {style?: StyleProp<TextStyle>}) => (
    <Original {...props} style={[base, props.style]} />
  );
  const drawn = Object.assign(Styled, Original); // also copies static fields, such as `TextInput.State`
  Object.defineProperty(framework, element, {configurable: true, enumerable: true, get: () => drawn});
}
