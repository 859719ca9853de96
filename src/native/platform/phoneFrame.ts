/** In browsers, whether the app was started in a phone-sized frame, and not in this page. */
export const startedInPhoneFrame = () => false;
