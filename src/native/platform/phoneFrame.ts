/** Always false on phones. A wide browser window shows the app in a frame as wide as a phone. */
export const startedInPhoneFrame = () => false;
