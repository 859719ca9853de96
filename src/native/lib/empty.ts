/** The one empty list and the one empty record: as defaults they compare equal on every redraw. */
export const emptyArray = Object.freeze([]) as unknown as never[];
export const emptyObject: Record<string, never> = Object.freeze({});
/** A callback for those who don't care. */
export const nothing = () => {};
