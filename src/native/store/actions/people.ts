import {typesNamed} from '../reducer';

export const createMessageActionTypes = typesNamed(
  'CONTACT_LIST',
  'CONTACT_LIST_SUCCESSFUL',
  'RECENT_CONTACT_LIST',
  'RECENT_CONTACT_LIST_SUCCESSFUL',
);
const types = createMessageActionTypes;

export const createMessageActions = {
  /** Finds people; without a text, everybody. `tell` gets them, and a newer search of its own ends an older one. */
  getContactList: (payload?: string, tell?: (people: any[]) => void) => ({
    type: types.CONTACT_LIST,
    payload,
    tell,
  }),
  getRecentContactList: () => ({type: types.RECENT_CONTACT_LIST}),
};
