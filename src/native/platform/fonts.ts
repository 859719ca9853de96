/** The app's font. Phones find it in the app itself, in all its weights. */
export const fontFamily = 'Inter';
/** The font whose characters are the app's icons. */
export const iconFontFamily = 'Icomoon';
