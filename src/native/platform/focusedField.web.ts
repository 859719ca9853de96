export const focusedField = (): unknown => document.activeElement?.closest('input, textarea');
