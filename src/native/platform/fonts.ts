/** The app's font. Phones find it in the app itself, in all its weights. */
export const fontFamily = 'Inter';
