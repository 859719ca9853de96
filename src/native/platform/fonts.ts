import {isIOS} from './flags';

/** The app's font. On phones it is part of the app. */
export const fontFamily = 'Inter';
export const codeFontFamily = isIOS ? 'Courier' : 'monospace';
/** The font whose characters are the app's icons. */
export const iconFontFamily = 'Icomoon';
