/** Tells the developer what went wrong, and not with which data: that may hold secrets. */
export const logFailure = (doing: string) => (failure: unknown) => {
  // eslint-disable-next-line no-console
  if (__DEV__) console.warn(`Failed while ${doing}: ${failure instanceof Error ? failure.name : 'unknown'}`);
};
