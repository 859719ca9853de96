import type * as phone from './pushNotifications';
import type {LocalNotification, PushMessage} from './pushNotifications';

export type {Channel, LocalNotification, PushData, PushMessage} from './pushNotifications';

const nothing = () => {};

/** The browser build receives no push messages. In development its page can play the phone's tray. */
const tray = {
  shown: [] as LocalNotification[],
  receive: (_message: PushMessage): Promise<void> => Promise.resolve(),
};
if (__DEV__) Object.assign(globalThis, {tray});

export const followPush: typeof phone.followPush = () => nothing;
export const handlePush: typeof phone.handlePush = handle => {
  tray.receive = handle;
};
export const takeLaunchNotification: typeof phone.takeLaunchNotification = () => undefined;
export const createChannel: typeof phone.createChannel = async () => {};
export const setJoinCategory: typeof phone.setJoinCategory = async () => {};
export const showNotification: typeof phone.showNotification = async notification => {
  if (__DEV__) tray.shown.push(notification);
};
export const clearDeliveredNotifications: typeof phone.clearDeliveredNotifications = async () => {
  tray.shown.length = 0;
};
export const giveUpPush: typeof phone.giveUpPush = async () => {};
export const renewPush = async () => {};
export const clearBadge: typeof phone.clearBadge = async () => {};
