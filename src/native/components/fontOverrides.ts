import {fontFamily} from '@/platform/fonts';
import {setBaseStyle} from '@/platform/elementDefaults';

/** Sets the app's font as the default for all texts. Call this once, before the first screen opens. */
export const overrideTextRender = () => setBaseStyle('Text', {fontFamily});

export const overrideTextInputRender = () =>
  setBaseStyle('TextInput', {fontFamily, textAlignVertical: 'center'});
