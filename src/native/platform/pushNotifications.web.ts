import type * as phone from './pushNotifications';

export type {PushMessage} from './pushNotifications';

// The browser build receives no push messages.
const nothing = () => {};

export const followPush: typeof phone.followPush = () => nothing;
export const handlePush: typeof phone.handlePush = nothing;
export const takeLaunchNotification: typeof phone.takeLaunchNotification = () => undefined;
export const showNotification: typeof phone.showNotification = async () => {};
export const clearDeliveredNotifications: typeof phone.clearDeliveredNotifications = async () => {};
export const giveUpPush: typeof phone.giveUpPush = async () => {};
export const clearBadge: typeof phone.clearBadge = async () => {};
