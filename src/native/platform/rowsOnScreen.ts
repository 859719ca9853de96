/** On a phone a list knows itself where its rows stand. */
export const isOnScreen = (_row: unknown, _list: unknown): boolean | undefined => undefined;
export const bringOnScreen = (_row: unknown, _list: unknown, _viewPosition: number): boolean => false;
