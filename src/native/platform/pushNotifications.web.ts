import type * as phone from './pushNotifications';
import type {LocalNotification, PushData, PushMessage} from './pushNotifications';

export type {Channel, LocalNotification, PushData, PushMessage} from './pushNotifications';

const nothing = () => {};

/** The browser build gets no push messages. Tests use this object as the phone's notification area. */
const tray = {
  shown: [] as LocalNotification[],
  receive: (_message: PushMessage): Promise<void> => Promise.resolve(),
  /** The data of a notification whose tap starts the app. */
  tapped: undefined as PushData | undefined,
};
if (__DEV__) Object.assign(globalThis, {tray});

export const followPush: typeof phone.followPush = () => nothing;
export const handlePush: typeof phone.handlePush = handle => {
  tray.receive = handle;
};
export const takeEarlierTap: typeof phone.takeEarlierTap = () => {
  const {tapped} = tray;
  tray.tapped = undefined;
  return tapped;
};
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
