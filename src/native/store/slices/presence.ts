import {
  notificationActionTypes as types,
  type LiveEvent,
  type PresenceEvent,
  type TypingEvent,
} from '../actions/presence';
import {createReducer, keepPayload} from '../reducer';

/** The latest event of each kind. Every event is a new object, even if its content is the same. */
export type NotificationState = {
  notificationResp?: PresenceEvent;
  liveNotificationResp?: LiveEvent;
  typing?: TypingEvent;
};

export const notification = createReducer((): NotificationState => ({}), {
  [types.NOTIFICATION]: keepPayload('notificationResp'),
  [types.NOTIFICATION_LIVE]: keepPayload('liveNotificationResp'),
  [types.TYPING]: keepPayload('typing'),
});
