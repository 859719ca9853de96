import {parse} from 'uuid';
import type {NotificationCustomData} from '@/components/notifications/descriptor';
import {objectsOf, textOf} from '@/lib/fromOthers';
import {timeUuid} from '@/lib/ids';
import type {Channel, LocalNotification, PushData} from '@/platform/pushNotifications';

/** The action that notifications show as a text field for a reply. */
export const REPLY_ACTION = 'ReplyInput';
const CAN_BE_ANSWERED = ['m', 'mm', 'zme'];

export function parsedObject<T extends object>(text: unknown): T | undefined {
  try {
    const value = typeof text === 'string' ? JSON.parse(text) : undefined;
    return typeof value === 'object' ? (value ?? undefined) : undefined;
  } catch {
    return undefined;
  }
}

function sumOfFirstBytes(boardId: string): number | undefined {
  try {
    const [one, two, three] = parse(boardId);
    return one + two + three;
  } catch {
    return undefined;
  }
}

function actionsOf({t = '', buttons}: NotificationCustomData): string[] {
  if (!buttons) return [];
  const titles = objectsOf<{title?: unknown}>(buttons)?.flatMap(({title}) => textOf(title) || []) ?? [];
  return CAN_BE_ANSWERED.includes(t) ? [...titles, REPLY_ACTION] : titles;
}

/**
 * Returns the notification for a push message and its channel, or undefined if the title or the text is
 * missing.
 */
export function localNotification(
  data: PushData,
  nextId: number,
): {notification: LocalNotification; channel: Channel} | undefined {
  const {title, body} = parsedObject<{title?: string; body?: string}>(data.content) ?? {
    title: 'Zolva-V2',
    body: data.content,
  };
  if (!title || !body) return undefined;

  const descriptor = parsedObject<NotificationCustomData>(data.customdata) ?? {};
  const boardId = descriptor.ed?.boardId;
  const boardNumber = boardId ? sumOfFirstBytes(boardId) : undefined;
  const actions = actionsOf(descriptor);
  const id = (boardNumber ?? nextId) + actions.length;
  const hasOwnChannel = boardNumber !== undefined || actions.length > 0;
  const channelId = hasOwnChannel ? `${id}_CHANNEL` : 'MESSAGE_CHANNEL_ID';

  return {
    channel: {
      id: channelId,
      name: `zolva_${channelId}`,
      description: 'Zolva v2 ',
      importance: hasOwnChannel ? 5 : 2,
    },
    notification: {
      channelId,
      autoCancel: true,
      largeIcon: 'ic_notification',
      smallIcon: 'ic_status_bar',
      subText: descriptor.accountInfo?.name,
      vibrate: false,
      vibration: 300,
      group: `${hasOwnChannel ? id : 1122}_group`,
      groupSummary: true,
      ongoing: false,
      actions,
      invokeApp: true,
      messageId: timeUuid(),
      onlyAlertOnce: false,
      showWhen: true,
      when: Date.now(),
      usesChronometer: false,
      timeoutAfter: null,
      priority: 'max',
      importance: 'max',
      nfid: descriptor.nfid,
      alertAction: 'view',
      category: '',
      nfbid: boardId,
      id,
      title,
      message: body,
      userInfo: data,
      playSound: true,
      soundName: 'default',
      number: 10,
      reply_placeholder_text: 'Write your response...',
      reply_button_text: 'Reply',
    },
  };
}
