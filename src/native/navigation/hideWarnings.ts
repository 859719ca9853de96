/** Warnings of React Navigation that don't apply to this app. */
const HIDDEN = [
  // "Main" and some tabs have the same name as the first screen in them. That's fine, because the app names
  // both levels to open such a screen.
  'Found screens with the same name nested',
  // Screens pass functions to the screens that they open. That's fine, because the navigation state is never
  // stored.
  'Non-serializable values were found in the navigation state',
];

export function hideWarnings() {
  const {warn} = console;
  // eslint-disable-next-line no-console -- React Navigation has no setting for this
  console.warn = (...message: unknown[]) => {
    if (!HIDDEN.some(warning => String(message[0]).startsWith(warning))) warn(...message);
  };
}
