/** The text field that has the cursor, if one has. */
export const focusedField = (): unknown => document.activeElement?.closest('input, textarea');
