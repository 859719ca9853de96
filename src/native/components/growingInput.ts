import type {TextStyle} from 'react-native';
import {isWeb} from '@/platform/flags';

/** Makes a multiline input as tall as its text in a browser. Phones do this by themselves. */
export const growingInput: TextStyle = isWeb
  ? ({fieldSizing: 'content', outlineStyle: 'none'} as object)
  : {};
