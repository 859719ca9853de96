import {createMessageActionTypes as types} from '../actions/createMessage';
import {createReducer, keepPayload} from '../reducer';

/** What the people pickers share. The people found and picked are records as the server sends them. */
export type CreateMessageState = {
  contactlistData: any[];
  recentData: any[];
  /** The people picked so far, in this order; every picker empties it when it opens. */
  contactData?: any[];
  topicName: string;
  draftArray: any[];
  favouriteData?: any;
  grpName?: string;
  threadFindData?: any;
  currentDraftId?: any;
};

const initial = (): CreateMessageState => ({
  contactlistData: [],
  recentData: [],
  topicName: '',
  draftArray: [],
});

export const createMessage = createReducer(initial, {
  [types.SET_TOPIC_NAME]: keepPayload('topicName'),
  [types.CONTACT_LIST_SUCCESSFUL]: keepPayload('contactlistData'),
  [types.FAVOURITE_CONTACT_LIST_SUCCESSFUL]: keepPayload('favouriteData'),
  [types.RECENT_CONTACT_LIST_SUCCESSFUL]: keepPayload('recentData'),
  [types.SELECTED_CONTACT_LIST_SUCCESSFUL]: keepPayload('contactData'),
  [types.GROUP_NAME_SUCCESSFUL]: keepPayload('grpName'),
  [types.DRAFT_ARRAY_SUCCESSFUL]: keepPayload('draftArray'),
  [types.THREAD_FIND_SUCCESSFUL]: keepPayload('threadFindData'),
  [types.CURRENT_DRAFT_ID_SUCCESSFUL]: keepPayload('currentDraftId'),
});
