import {createMessageActionTypes as types} from '../actions/createMessage';
import {answersTo, type Answers} from '../contract/requests';
import {createReducer, keepPayload} from '../reducer';

/** What the people pickers share. The people found and picked are records as the server sends them. */
export type CreateMessageState = Answers<'createMessage'> & {
  contactlistData: any[];
  recentData: any[];
  /** The people picked so far, in this order; every picker empties it when it opens. */
  contactData?: any[];
  topicName: string;
};

const initial = (): CreateMessageState => ({
  contactlistData: [],
  recentData: [],
  topicName: '',
});

export const createMessage = createReducer(initial, {
  ...answersTo('createMessage'),
  [types.SET_TOPIC_NAME]: keepPayload('topicName'),
  [types.CONTACT_LIST_SUCCESSFUL]: keepPayload('contactlistData'),
  [types.RECENT_CONTACT_LIST_SUCCESSFUL]: keepPayload('recentData'),
  [types.SELECTED_CONTACT_LIST_SUCCESSFUL]: keepPayload('contactData'),
});
