import {nothing} from '@/lib/empty';
import {typesNamed} from '../reducer';

export const loginActionTypes = typesNamed(
  'SIGNUP',
  'SSO_LOGIN',
  'PWD_LOGIN',
  'FORGOT_PWD',
  'PWD_RESET',
  'ACC_SETUP',
  'SESSION_EXPIRED',
  'PROFILE_PREFERENCE',
  'CREATE_ACCOUNT',
  'RESEND_VERIFY_LINK',
  'CREATE_TOKEN_FOR_ACCOUNT',
  'SET_DEFAULT_ACCOUNT',
  'VERIFY_ACCOUNT',
  'INVITES_LIST',
  'ACCEPT_INVITED_ACCOUNT',
  'JOIN_ACCOUNT',
  'BROWSE_ACCOUNT',
);

/** The text to show before signing the user out; without one, an expiry shown before is forgotten. */
export const sessionExpired = (text?: string) => ({type: loginActionTypes.SESSION_EXPIRED, payload: text});

/** What the server has answered; `data` is missing when no answer came. */
export interface Answer {
  status: boolean;
  data?: any;
}
export type OnAnswer = (answer: Answer) => void;

export interface PasswordLoginRequest {
  password: string;
  client_id: string;
  client_secret: string;
  scope: 'friends';
  grant_type: 'password';
  username: string;
}

export type SSOLoginRequest =
  | {auth_code: string; provider: 'google'}
  | {id_token: string; provider: 'AzureAD'; scope: string; emailId?: string};

/** What tells the server who somebody is. Their result goes to the store; a callback only learns that the wait is over, and why it failed. */
export const loginActions = {
  SSOLogin: (payload: SSOLoginRequest, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.SSO_LOGIN,
    payload,
    callback,
  }),
  PasswordLogin: (payload: PasswordLoginRequest, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.PWD_LOGIN,
    payload,
    callback,
  }),
  ResetPassword: (payload: {token: string; newPassword: string}, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.PWD_RESET,
    payload,
    callback,
  }),
};
