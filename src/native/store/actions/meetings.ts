import {nothing} from '@/lib/empty';
import {typesNamed} from '../reducer';

export const meetingActionTypes = typesNamed(
  'ATTENDEE_LIST',
  'ATTENDEE_LIST_SUCCESSFUL',
  'ATTENDEE_LIST_FAILURE',
  'CREATE_CALENDAR_EVENT',
  'CREATE_TASK',
  'CREATE_TASK_SUCCESSFUL',
  'CREATE_TASK_FAILURE',
  'DELETE_EVENT',
  'EDIT_TASK',
  'EDIT_TASK_SUCCESSFUL',
  'EDIT_TASK_FAILURE',
  'EVENT_CHANGED',
  'EVENT_CHANGED_SUCCESSFUL',
  'EVENT_CHANGED_FAILURE',
  'EVENT_DELETED',
  'GET_ALL_EVENTS',
  'GET_ALL_EVENTS_SUCCESSFUL',
  'GET_ALL_EVENTS_FAILURE',
  'GET_ALL_TASKS',
  'GET_ALL_TASKS_SUCCESSFUL',
  'GET_ALL_TASKS_FAILURE',
  'GET_CALENDAR_EVENT',
  'GET_EVENT',
  'GET_EVENT_SUCCESSFUL',
  'GET_EVENT_FAILURE',
  'GET_MEMBER_AVAILABILITY',
  'GET_ROOMS',
  'GET_TASK_DETAILS',
  'GET_TASK_DETAILS_SUCCESSFUL',
  'GET_TASK_DETAILS_FAILURE',
  'MEMBER_AVAILABLE_STATUS',
  'REMINDER',
  'RESCHEDULE_EVENT',
  'RESCHEDULE_EVENT_SUCCESSFUL',
  'ROOMS_LIST',
  'SEND_EVENT_REMINDER',
  'UPDATE_EVENT',
  'UPDATE_EVENT_SUCCESSFUL',
  'UPDATE_EVENT_FAILURE',
);
const types = meetingActionTypes;

type Callback = (...answer: any[]) => void;

export const meetingActions = {
  createEvent: (payload: any) => ({type: types.CREATE_CALENDAR_EVENT, payload}),
  createTask: (_params: any, payload: any) => ({type: types.CREATE_TASK, _params, payload}),
  deleteEvent: (payload: any, mailId?: string) => ({type: types.DELETE_EVENT, payload, mailId}),
  editTask: (_params: {userId: string; taskId: string}, payload: any) => ({
    type: types.EDIT_TASK,
    _params,
    payload,
  }),
  eventsChanged: (payload: any) => ({type: types.EVENT_CHANGED, payload}),
  getAllEvents: (_params: {userId: string}, payload: any) => ({type: types.GET_ALL_EVENTS, _params, payload}),
  getAllTasks: () => ({type: types.GET_ALL_TASKS}),
  getAttendeeContact: (payload: string) => ({type: types.ATTENDEE_LIST, payload}),
  /** A request, whatever its type says: the answer goes to the callbacks. */
  getEventDetails: (
    payload: {eventId: string},
    onSuccessCB: Callback = nothing,
    onFailureCB: Callback = nothing,
  ) => ({type: types.GET_EVENT_SUCCESSFUL, payload, onSuccessCB, onFailureCB}),
  getMemAvailability: (payload: any) => ({type: types.GET_MEMBER_AVAILABILITY, payload}),
  getRoomList: (payload: string) => ({type: types.GET_ROOMS, payload}),
  /** A request, like `getEventDetails`. */
  getTaskDetails: (
    payload: {id: string},
    onSuccessCB: Callback = nothing,
    onFailureCB: Callback = nothing,
  ) => ({
    type: types.GET_TASK_DETAILS_SUCCESSFUL,
    payload,
    onSuccessCB,
    onFailureCB,
  }),
  rescheduleEvent: (payload: any, mailId?: string) => ({type: types.RESCHEDULE_EVENT, payload, mailId}),
  sendReminder: (payload: {mrId: string}) => ({type: types.SEND_EVENT_REMINDER, payload}),
  updateEvent: (payload: any, mailId?: string) => ({type: types.UPDATE_EVENT, payload, mailId}),
};
