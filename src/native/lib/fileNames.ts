/** What follows the last "." of a name, in small letters; all of a name without one. */
export const extensionOf = (name = '') => name.slice(name.lastIndexOf('.') + 1).toLowerCase();
