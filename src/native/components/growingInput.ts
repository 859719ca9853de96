import type {TextStyle} from 'react-native';
import {isWeb} from '@/platform/flags';

/** For inputs of several lines: phones fit their height to the text by themselves. */
export const growingInput: TextStyle = isWeb
  ? ({fieldSizing: 'content', outlineStyle: 'none'} as object)
  : {};
