import {meetingActionTypes as types} from '../actions/meetings';
import {createReducer, keepPayload} from '../reducer';

/** Meetings and tasks live here alone. Each flag turns false when its request starts and true when it is done. */
export type MeetingsState = {
  /** The shown day's calendar; its `events` are the meetings. */
  meetEvents?: {events?: any[]; [field: string]: any};
  allTasks?: {tasks?: any[]; [field: string]: any};
  /** The last change that the presence socket told. */
  eventChanged?: any;
  eventUpdated?: boolean;
  eventDeleted?: boolean;
  sentReminder?: boolean;
  /** The availability of the guests asked for, by e-mail address. */
  memberStatus?: any[];
  /** Whether the meeting being made is made, and the meeting. */
  calendars?: boolean;
  newEvent?: any;
  newTask?: any;
  taskEdited?: any;
  roomsList?: {id: string; email: string; name: string}[];
  /** Whether the meeting being moved is moved, and the meeting. */
  edited?: boolean;
  editedEvent?: any;
  contactList?: any[];
};

export const meetingsReducer = createReducer<MeetingsState>(() => ({}), {
  [types.GET_ALL_EVENTS_SUCCESSFUL]: keepPayload('meetEvents'),
  [types.GET_ALL_TASKS_SUCCESSFUL]: keepPayload('allTasks'),
  [types.EVENT_CHANGED_SUCCESSFUL]: keepPayload('eventChanged'),
  [types.UPDATE_EVENT_SUCCESSFUL]: keepPayload('eventUpdated'),
  [types.EVENT_DELETED]: keepPayload('eventDeleted'),
  [types.REMINDER]: keepPayload('sentReminder'),
  [types.MEMBER_AVAILABLE_STATUS]: keepPayload('memberStatus'),
  [types.GET_CALENDAR_EVENT]: (state, {payload: {created, newEvent}}) => ({
    ...state,
    calendars: created,
    newEvent,
  }),
  [types.CREATE_TASK_SUCCESSFUL]: keepPayload('newTask'),
  [types.EDIT_TASK_SUCCESSFUL]: keepPayload('taskEdited'),
  [types.ROOMS_LIST]: keepPayload('roomsList'),
  [types.RESCHEDULE_EVENT_SUCCESSFUL]: (state, {payload: {edited, event}}) => ({
    ...state,
    edited,
    editedEvent: event,
  }),
  [types.ATTENDEE_LIST_SUCCESSFUL]: keepPayload('contactList'),
});
