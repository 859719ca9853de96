import {typesNamed} from '../reducer';

export const userLogActionTypes = typesNamed(
  'USER_LOG',
  'USER_LOG_SUCCESSFUL',
  'CHAT_TIMESTAMP',
  'CHAT_TIMESTAMP_SUCCESSFUL',
);
