/**
 * Shared default values. They are the same object on every render, so that memoised components don't render
 * again.
 */
export const emptyArray = Object.freeze([]) as unknown as never[];
export const emptyObject: Record<string, never> = Object.freeze({});
export const nothing = () => {};
