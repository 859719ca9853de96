/** What the navigation kit advises against in development, though it is meant so here. */
const NOT_FOR_US = [
  // "Main" and some tabs give their name to a navigator and to its first screen: a navigation names them level by level.
  'Found screens with the same name nested',
  // Screens hand functions to those that they open. Nothing stores the navigation's state.
  'Non-serializable values were found in the navigation state',
];

/** Leaves out this advice alone. */
export function leaveOutAdvice() {
  const {warn} = console;
  // eslint-disable-next-line no-console -- the kit has no setting for it
  console.warn = (...message: unknown[]) => {
    if (!NOT_FOR_US.some(advice => String(message[0]).startsWith(advice))) warn(...message);
  };
}
