import type {UserObject} from '@/database';
import {typesNamed} from '../reducer';

export const createMessageActionTypes = typesNamed(
  'CONTACT_LIST',
  'CONTACT_LIST_SUCCESSFUL',
  'RECENT_CONTACT_LIST',
  'RECENT_CONTACT_LIST_SUCCESSFUL',
  'SELECTED_CONTACT_LIST',
  'SELECTED_CONTACT_LIST_SUCCESSFUL',
  'SET_TOPIC_NAME',
);
const types = createMessageActionTypes;

export const createMessageActions = {
  /** Finds people; without a text, everybody. */
  getContactList: (payload?: string) => ({type: types.CONTACT_LIST, payload}),
  getRecentContactList: () => ({type: types.RECENT_CONTACT_LIST}),
  /** The whole list of people picked so far. */
  selectedContactList: (contacts: UserObject[]) => ({type: types.SELECTED_CONTACT_LIST, contacts}),
  setTopicName: (payload: string) => ({type: types.SET_TOPIC_NAME, payload}),
};
