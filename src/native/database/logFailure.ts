/** Logs a failure in development builds. Leaves out the error's message, because it may contain secrets. */
export const logFailure = (doing: string) => (failure: unknown) => {
  // eslint-disable-next-line no-console
  if (__DEV__) console.warn(`Failed while ${doing}: ${failure instanceof Error ? failure.name : 'unknown'}`);
};
