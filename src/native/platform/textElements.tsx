import type {ComponentType} from 'react';
import type {StyleProp, TextStyle} from 'react-native';

/**
 * Draws every text element or text input of the app, those of libraries included, with a style under
 * their own. React no longer has defaults for such elements, so the framework hands out ours instead.
 */
export function setBaseStyle(element: 'Text' | 'TextInput', base: TextStyle) {
  const framework = require('react-native');
  const Original: ComponentType<{style?: StyleProp<TextStyle>}> = framework[element];
  const Styled = (props: {style?: StyleProp<TextStyle>}) => (
    <Original {...props} style={[base, props.style]} />
  );
  const drawn = Object.assign(Styled, Original); // also its name and the input's `State`
  Object.defineProperty(framework, element, {configurable: true, enumerable: true, get: () => drawn});
}
