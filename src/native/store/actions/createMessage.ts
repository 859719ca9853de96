import {nothing} from '@/lib/empty';
import {typesNamed} from '../reducer';

export const createMessageActionTypes = typesNamed(
  'CONTACT_LIST',
  'CONTACT_LIST_SUCCESSFUL',
  'CONTACT_LIST_FAILURE',
  'FAVOURITE_CONTACT_LIST',
  'FAVOURITE_CONTACT_LIST_SUCCESSFUL',
  'FAVOURITE_CONTACT_LIST_FAILURE',
  'RECENT_CONTACT_LIST',
  'RECENT_CONTACT_LIST_SUCCESSFUL',
  'RECENT_CONTACT_LIST_FAILURE',
  'SELECTED_CONTACT_LIST',
  'SELECTED_CONTACT_LIST_SUCCESSFUL',
  'SELECTED_CONTACT_LIST_FAILURE',
  'GROUP_NAME',
  'GROUP_NAME_SUCCESSFUL',
  'GROUP_NAME_FAILURE',
  'DRAFT_ARRAY',
  'DRAFT_ARRAY_SUCCESSFUL',
  'DRAFT_ARRAY_FAILURE',
  'CURRENT_DRAFT_ID',
  'CURRENT_DRAFT_ID_SUCCESSFUL',
  'CURRENT_DRAFT_ID_FAILURE',
  'THREAD_FIND',
  'THREAD_FIND_SUCCESSFUL',
  'THREAD_FIND_FAILURE',
  'SET_TOPIC_NAME',
);
const types = createMessageActionTypes;

export const createMessageActions = {
  /** Finds people; without a text, everybody. */
  getContactList: (payload?: string) => ({type: types.CONTACT_LIST, payload}),
  getRecentContactList: () => ({type: types.RECENT_CONTACT_LIST}),
  getFavouriteContactList: () => ({type: types.FAVOURITE_CONTACT_LIST}),
  /** The whole list of people picked so far. */
  selectedContactList: (contacts: any[]) => ({type: types.SELECTED_CONTACT_LIST, contacts}),
  setTopicName: (payload: string) => ({type: types.SET_TOPIC_NAME, payload}),
  saveGroupName: (grpName: string) => ({type: types.GROUP_NAME, grpName}),
  saveDraftArray: (draftArray: any[]) => ({type: types.DRAFT_ARRAY, draftArray}),
  getCurrentDraftId: (draftId: any) => ({type: types.CURRENT_DRAFT_ID, draftId}),
  threadFind: (contact: string, onSuccessCB: (...answer: any[]) => void = nothing) => ({
    type: types.THREAD_FIND,
    contact,
    onSuccessCB,
  }),
};
