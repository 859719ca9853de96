import {createMessageActionTypes as types} from '../actions/people';
import {answersTo, type Answers} from '../unused/requests';
import {createReducer, keepPayload} from '../reducer';

/** The results of people searches. Each screen itself stores which people the user has chosen. */
export type CreateMessageState = Answers<'createMessage'> & {
  contactlistData: any[];
  recentData: any[];
};

const initial = (): CreateMessageState => ({
  contactlistData: [],
  recentData: [],
  topicName: '',
});

export const createMessage = createReducer(initial, {
  ...answersTo('createMessage'),
  [types.CONTACT_LIST_SUCCESSFUL]: keepPayload('contactlistData'),
  [types.RECENT_CONTACT_LIST_SUCCESSFUL]: keepPayload('recentData'),
});
