/** Only needed in browsers. On phones a list knows the positions of its rows. */
export const isOnScreen = (_row: unknown, _list: unknown): boolean | undefined => undefined;
export const bringOnScreen = (_row: unknown, _list: unknown, _viewPosition: number): boolean => false;
