import {fontFamily} from '@/platform/fonts';
import {setBaseStyle} from '@/platform/textElements';

/** Gives every text the app's font, unless its own style names one. Call once, before the first screen. */
export const overrideTextRender = () => setBaseStyle('Text', {fontFamily});

export const overrideTextInputRender = () =>
  setBaseStyle('TextInput', {fontFamily, textAlignVertical: 'center'});
