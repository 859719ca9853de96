import {ResourceState} from '../tableNames';

/** The states of a message or post that is being sent or couldn't be sent. */
export const UNSENT = [ResourceState.SENDING, ResourceState.FAILED];
/** Whether a message or post, or an edit of it, is being sent or has failed. */
export const awaitsSending = ({messageState}: {messageState: number}) => UNSENT.includes(messageState);

/** Whether the user has changed a message or post in a way that the server doesn't know yet. */
export const hasUnsentEdit = (item: {isEdited: boolean; messageState: number}) =>
  item.isEdited && awaitsSending(item);
