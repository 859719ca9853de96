import * as Notifications from 'expo-notifications';
import {defineTask} from 'expo-task-manager';
import {isAndroid} from './flags';

/** A push message that arrived, or a notification that the user tapped. */
export interface PushMessage {
  data: {content?: string; customdata?: string; [key: string]: unknown};
  userInteraction: boolean;
}

const PUSH_TASK = 'push-in-background';
const CHANNEL = 'MESSAGE_CHANNEL_ID';

type Tap = Notifications.NotificationResponse;
const tapped = ({notification}: Tap): PushMessage => ({
  data: notification.request.content.data ?? {},
  userInteraction: true,
});

/**
 * Asks for the permission, tells the device's token, and then every tap on a notification; returns how to stop.
 * Without the permission or a push service there is no token, and the app works on.
 */
export function followPush(onToken: (token: string) => void, onTap: (message: PushMessage) => void) {
  let known: string | undefined;
  // Asking for the token also makes the system announce it.
  const tellToken = (token: string) => {
    if (token !== known) onToken((known = token));
  };
  // What the server sends is shown by the app itself, as it comes without a text for the system.
  Notifications.setNotificationHandler({
    handleNotification: async ({request}) => {
      const isOurs = !(request.trigger && 'type' in request.trigger && request.trigger.type === 'push');
      return {
        shouldShowBanner: isOurs,
        shouldShowList: isOurs,
        shouldPlaySound: isOurs,
        shouldSetBadge: false,
      };
    },
  });
  const subscriptions = [
    Notifications.addPushTokenListener(({data}) => tellToken(data)),
    Notifications.addNotificationResponseReceivedListener(response => onTap(tapped(response))),
  ];
  let isFollowed = true;
  void (async () => {
    try {
      if (!(await Notifications.requestPermissionsAsync()).granted) return;
      const {data} = await Notifications.getDevicePushTokenAsync();
      if (isFollowed) tellToken(data);
    } catch {
      // No push service on this device.
    }
  })();
  return () => {
    isFollowed = false;
    subscriptions.forEach(subscription => subscription.remove());
  };
}

/**
 * Hands over every message that arrives, whether the app is open, in the background or closed. To be called at the
 * very start: the system may start the app for a message alone.
 */
export function handlePush(handle: (message: PushMessage) => void) {
  defineTask<Notifications.NotificationTaskPayload>(PUSH_TASK, async ({data: payload}) => {
    if ('actionIdentifier' in payload) return handle(tapped(payload));
    const {dataString, ...data} = payload.data;
    handle({data: dataString ? JSON.parse(dataString) : data, userInteraction: false});
  });
  Notifications.registerTaskAsync(PUSH_TASK).catch(() => {});
}

/** The notification whose tap started the app; told once. */
export function takeLaunchNotification(): PushMessage | undefined {
  const response = Notifications.getLastNotificationResponse();
  if (!response) return undefined;
  Notifications.clearLastNotificationResponse();
  return tapped(response);
}

export async function showNotification(title: string, body: string, data: PushMessage['data']) {
  if (isAndroid) {
    await Notifications.setNotificationChannelAsync(CHANNEL, {
      name: 'MESSAGE_CHANNEL',
      importance: Notifications.AndroidImportance.HIGH,
    });
  }
  await Notifications.scheduleNotificationAsync({
    content: {title, body, data},
    trigger: isAndroid ? {channelId: CHANNEL} : null,
  });
}

/** Removes every notification of the app that the device still shows. */
export const clearDeliveredNotifications = () => Notifications.dismissAllNotificationsAsync().catch(() => {});

/** No message reaches this device any more, until the app asks for a token again. */
export const giveUpPush = () => Notifications.unregisterForNotificationsAsync();

/** Takes the number off the app's icon. */
export async function clearBadge() {
  if ((await Notifications.getBadgeCountAsync()) > 0) await Notifications.setBadgeCountAsync(0);
}
