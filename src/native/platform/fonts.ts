import {isIOS} from './flags';

/** The app's font. Phones find it in the app itself, in all its weights. */
export const fontFamily = 'Inter';
/** A font of the phone's own, with letters of one width. */
export const codeFontFamily = isIOS ? 'Courier' : 'monospace';
/** The font whose characters are the app's icons. */
export const iconFontFamily = 'Icomoon';
