/** Does nothing, because iOS itself pauses all sounds when the headphones are taken off. */
export function onHeadphonesGone(_listener: () => void) {}
