import {isIOS} from './flags';

/** The app's font. On phones it is part of the app. */
export const fontFamily = 'Inter';
export const codeFontFamily = isIOS ? 'Courier' : 'monospace';
export const iconFontFamily = 'Icomoon';
