/** Returns the focused text field, if there is one. */
export const focusedField = (): unknown => document.activeElement?.closest('input, textarea');
