import {typesNamed} from '../reducer';

export const starredMessageActionTypes = {
  ...typesNamed(
    'STARRED_MESSAGE_LIST_SUCCESSFUL',
    'STARRED_MESSAGE_LIST_FAILURE',
    'DELETE_USER_FROM_STARRED_GROUP',
    'DELETE_USER_FROM_STARRED_GROUP_SUCCESSFUL',
    'DELETE_USER_FROM_STARRED_GROUP_FAILURE',
  ),
  GET_STARRED_MESSAGE: 'GETSTARREDMESSAGE',
  // The thread list has types of these names too; the underscore at the end keeps them apart.
  DELETE_USER_FROM_GROUP_SUCCESSFUL: 'DELETE_USER_FROM_GROUP_SUCCESSFUL_',
  MUTE_UNMUTE_THREAD_SUCCESSFUL: 'MUTE_UNMUTE_THREAD_SUCCESSFUL_',
} as const;
