/** Whether the app was put into a frame of a phone's size, and so is not to start here. */
export const startedInPhoneFrame = () => false;
