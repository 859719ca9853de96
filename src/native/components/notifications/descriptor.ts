/**
 * The server's description of a notification. The list of notifications, push messages and socket events all
 * contain it.
 */
export interface NotificationCustomData {
  /** The event code, in lower case (see `lib/eventCodes.ts`). */
  t?: string;
  ed?: NotificationEntity;
  buttons?: NotificationButton[];
  nfid?: string;
  /** The organisation that the notification belongs to. */
  accountInfo?: {name?: string};
  /** The id of the meeting, in reminders and meeting requests. */
  mId?: string;
  /** The id of a meeting that has changed. */
  eventId?: string;
  /** The user who set the reminder, and the type of the item to remember. */
  userId?: string;
  resourceType?: 'message' | 'post';
}

export interface NotificationEntity {
  boardId?: string;
  postId?: string;
  /** The id of the message, post, comment, task or page. */
  id?: string;
  wsId?: string;
  /** The type of the board, or "tableRows". */
  type?: string;
  rowId?: string;
  tableId?: string;
  organizer?: {fN?: string; lN?: string};
  postType?: string;
}

export interface NotificationButton {
  title?: string;
  /** "url" for a link. Only in push messages. */
  type?: string;
  /** "button" for a button. Only in the list of notifications. */
  template_type?: string;
  activityInfo?: {action?: string};
  url?: string;
}
