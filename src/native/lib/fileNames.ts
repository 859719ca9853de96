/** Returns the lower-case text after the last "." of a name. If there is none, returns the whole name. */
export const extensionOf = (name = '') => name.slice(name.lastIndexOf('.') + 1).toLowerCase();
