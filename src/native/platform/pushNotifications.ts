import {AppState} from 'react-native';
import * as Notifications from 'expo-notifications';
import {requireOptionalNativeModule} from 'expo';
import {defineTask} from 'expo-task-manager';
import {isAndroid, isIOS} from './flags';

const nothing = () => {};

/** What the server sends, all of it texts, and what iOS adds. */
export interface PushData {
  /** JSON: the title and the text. */
  content?: string;
  /** JSON: what it is about. */
  customdata?: string;
  aps?: {category?: string; 'content-available'?: number};
  actionIdentifier?: string;
  [key: string]: unknown;
}

/** A push message that arrived, or a notification that the user tapped. */
export interface PushMessage {
  data: PushData;
  userInteraction: boolean;
  /** The chosen action's title. */
  action?: string;
  /** What was written into the notification. */
  reply_text?: string;
}

export interface Channel {
  id: string;
  name: string;
  description: string;
  /** As Android counts it: 2 is low, 4 high, 5 the highest. */
  importance: number;
}

/** As the phone's tray gets it; the Android module and iOS each use what they know. */
export interface LocalNotification {
  id: number;
  title: string;
  message: string;
  subText?: string;
  channelId: string;
  group: string;
  actions: string[];
  /** One of it is enough to tell this notification from all others: the board, else the message. */
  nfbid?: string;
  messageId: string;
  userInfo: PushData;
  number: number;
  [field: string]: unknown;
}

const PUSH_TASK = 'push-in-background';
const JOIN = 'ZV_URL';

/** The app's own module, see `modules/android-notif`. */
const androidNotif = isAndroid
  ? requireOptionalNativeModule<{
      setNotification(notification: object): Promise<void>;
      clearAllNotifications(): Promise<void>;
    }>('AndroidNotif')
  : null;

type Tap = Notifications.NotificationResponse;

/** iOS keeps what the server sent in the trigger; what the background task gets, the library hasn't read yet. */
function dataOf({content, trigger}: Notifications.NotificationRequest): PushData {
  const sent = trigger && 'payload' in trigger ? trigger.payload : undefined;
  const {dataString} = content.data ? {} : (content as {dataString?: string});
  return {...sent, ...content.data, ...(dataString && JSON.parse(dataString))};
}

/** The system tells some taps twice: to the task in the background, and to who listens. */
const handledTaps = new Set<string>();

function readTap({notification, actionIdentifier, userText}: Tap): PushMessage | undefined {
  const {identifier, content} = notification.request;
  const key = [identifier, notification.date, actionIdentifier].join();
  if (handledTaps.has(key)) return undefined;
  handledTaps.add(key);

  const data = dataOf(notification.request);
  const message: PushMessage = {data, userInteraction: true};
  if (actionIdentifier === Notifications.DEFAULT_ACTION_IDENTIFIER) return message;
  // An action leaves its notification in the tray, one with a reply even shows that it is waiting.
  Notifications.dismissNotificationAsync(identifier).catch(nothing);
  data.actionIdentifier = actionIdentifier;
  data.aps ??= {category: content.categoryIdentifier ?? undefined};
  return {...message, action: actionIdentifier, reply_text: userText};
}

/** The token that was told last. */
let reportedToken: string | undefined;

/**
 * Asks for the permission, tells the device's token, and then every tap on a notification, on iOS also messages that
 * reach only the open app; returns how to stop.
 * Without the permission or a push service there is no token, and the app works on.
 */
export function followPush(onToken: (token: string) => void, onMessage: (message: PushMessage) => void) {
  reportedToken = undefined;
  // Asking for the token also makes the system announce it.
  const reportToken = (token: string) => {
    if (token !== reportedToken) onToken((reportedToken = token));
  };
  // What the server sends is shown by the app itself while it is open, also if it has a text for the system.
  Notifications.setNotificationHandler({
    handleNotification: async ({request}) => {
      const isOurs = !(request.trigger && 'type' in request.trigger && request.trigger.type === 'push');
      const data = dataOf(request);
      // Others come through the task as well.
      if (isIOS && !isOurs && !data.aps?.['content-available']) onMessage({data, userInteraction: false});
      return {
        shouldShowBanner: isOurs,
        shouldShowList: isOurs,
        shouldPlaySound: isOurs,
        shouldSetBadge: false,
      };
    },
  });
  let isActive = true;
  let isRefused = false;
  const findToken = async (ask: () => Promise<{granted: boolean}>) => {
    try {
      isRefused = !(await ask()).granted;
      if (isRefused) return;
      const {data} = await Notifications.getDevicePushTokenAsync();
      if (isActive) reportToken(data);
    } catch {
      // No push service on this device.
    }
  };
  const subscriptions = [
    // Whoever has refused may come back from the settings, where they have allowed it.
    AppState.addEventListener('change', state => {
      if (state === 'active' && isRefused) void findToken(Notifications.getPermissionsAsync);
    }),
    Notifications.addPushTokenListener(({data}) => reportToken(data)),
    Notifications.addNotificationResponseReceivedListener(response => {
      const tap = readTap(response);
      if (tap) onMessage(tap);
    }),
  ];
  void findToken(Notifications.requestPermissionsAsync);
  return () => {
    isActive = false;
    subscriptions.forEach(subscription => subscription.remove());
  };
}

/**
 * Hands over every message that arrives, whether the app is open, in the background or closed. To be called at the
 * very start: the system may start the app for a message alone, and ends it when the handler has.
 */
export function handlePush(handle: (message: PushMessage) => Promise<void>) {
  defineTask<Notifications.NotificationTaskPayload>(PUSH_TASK, async ({data: payload}) => {
    if ('actionIdentifier' in payload) {
      const tap = readTap(payload);
      return tap && handle(tap);
    }
    // One with a text for the system is in the tray already, unless the app is open.
    if (payload.notification && AppState.currentState === 'background') return;
    const {dataString: _, ...data} = payload.data;
    return handle({data: {...data, ...(payload.aps && {aps: payload.aps})}, userInteraction: false});
  });
  Notifications.registerTaskAsync(PUSH_TASK).catch(nothing);
}

/** What the notification holds that was tapped last, if nobody has followed it: nobody listened yet. Told once. */
export function takeEarlierTap(): PushData | undefined {
  const response = Notifications.getLastNotificationResponse();
  if (!response) return undefined;
  Notifications.clearLastNotificationResponse();
  // On Android actions and replies start no screen. The task in the background has followed them, and the library,
  // which tells them again at every later start in the same process, would have a reply sent twice.
  if (isAndroid && response.actionIdentifier !== Notifications.DEFAULT_ACTION_IDENTIFIER) return undefined;
  return readTap(response)?.data;
}

export async function createChannel({id, importance, ...channel}: Channel): Promise<void> {
  if (!isAndroid) return;
  // The library counts from another start. Without a sound of its own a channel has the default one.
  await Notifications.setNotificationChannelAsync(id, {
    ...channel,
    importance: importance + 2,
    enableVibrate: false,
  });
}

/** The button of an invitation on iOS. */
export async function setJoinCategory(): Promise<void> {
  if (!isIOS) return;
  const join = {identifier: 'Join', buttonTitle: 'Join', options: {opensAppToForeground: true}};
  await Notifications.setNotificationCategoryAsync(JOIN, [join]);
}

export async function showNotification(notification: LocalNotification): Promise<void> {
  const {id, number, actions, userInfo, nfbid, messageId, title, message, subText, channelId} = notification;
  if (androidNotif) {
    await androidNotif.setNotification({
      ...notification,
      id: String(id),
      number: String(number),
      actions: JSON.stringify(actions),
      userInfo: JSON.stringify(userInfo),
    });
    return;
  }
  await Notifications.scheduleNotificationAsync({
    identifier: nfbid || messageId,
    content: {
      title,
      subtitle: subText,
      body: message,
      data: userInfo,
      categoryIdentifier: userInfo.aps?.category,
    },
    trigger: isAndroid ? {channelId} : null,
  });
}

/** Removes every notification of the app that the device still shows. */
export async function clearDeliveredNotifications(): Promise<void> {
  await androidNotif?.clearAllNotifications().catch(nothing);
  await Notifications.dismissAllNotificationsAsync().catch(nothing);
}

/** No message reaches this device any more, until the app asks for a token again. */
export async function giveUpPush() {
  reportedToken = undefined; // iOS will hand out the same one again
  await Notifications.unregisterForNotificationsAsync();
}

/** Asks for a token again; whoever follows it is told. */
export async function renewPush() {
  if ((await Notifications.getPermissionsAsync()).granted) await Notifications.getDevicePushTokenAsync();
}

/** Takes the number off the app's icon. */
export async function clearBadge() {
  if ((await Notifications.getBadgeCountAsync()) > 0) await Notifications.setBadgeCountAsync(0);
}
