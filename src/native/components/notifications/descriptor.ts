/** What a notification is about, as the server describes it: in the list, in push messages and in live events. */
export interface NotificationCustomData {
  /** The kind of event, in lower case. */
  t?: string;
  ed?: NotificationEntity;
  buttons?: NotificationButton[];
  nfid?: string;
  /** The organisation it belongs to. */
  accountInfo?: {name?: string};
  /** The meeting of an invitation or a request. */
  mId?: string;
  /** The meeting that changed. */
  eventId?: string;
  /** Whose reminder it is, and on what kind of thing. */
  userId?: string;
  resourceType?: 'message' | 'post';
}

export interface NotificationEntity {
  boardId?: string;
  postId?: string;
  /** The message, post, comment, task or page itself. */
  id?: string;
  wsId?: string;
  /** The board's kind, or "tableRows". */
  type?: string;
  rowId?: string;
  tableId?: string;
  organizer?: {fN?: string; lN?: string};
  postType?: string;
}

export interface NotificationButton {
  title?: string;
  /** "url" in push messages. */
  type?: string;
  /** "button" in the list. */
  template_type?: string;
  activityInfo?: {action?: string};
  url?: string;
}
