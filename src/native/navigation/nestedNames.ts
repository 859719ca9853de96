/**
 * "Main" and the names of some tabs stand for a navigator and for its first screen alike, since a navigation names them
 * level by level. The navigation kit advises against that anew with every tab that opens: this advice alone is left out.
 */
export function allowNestedNames() {
  const {warn} = console;
  // eslint-disable-next-line no-console -- the kit has no setting for it
  console.warn = (...message: unknown[]) => {
    if (!String(message[0]).startsWith('Found screens with the same name nested')) warn(...message);
  };
}
