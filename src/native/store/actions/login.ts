import {nothing} from '@/lib/empty';
import {typesNamed} from '../reducer';

export const loginActionTypes = typesNamed(
  'SIGNUP',
  'SIGNUP_SUCCESSFUL',
  'SIGNUP_FAILURE',
  'LOGIN',
  'LOGIN_SUCCESSFUL',
  'LOGIN_FAILURE',
  'SSO_LOGIN',
  'SSO_LOGIN_SUCCESSFUL',
  'SSO_LOGIN_FAILURE',
  'PWD_LOGIN',
  'PWD_LOGIN_SUCCESSFUL',
  'PWD_LOGIN_FAILURE',
  'FORGOT_PWD',
  'FORGOT_PWD_SUCCESSFUL',
  'FORGOT_PWD_FAILURE',
  'PWD_RESET',
  'PWD_RESET_SUCCESSFUL',
  'PWD_RESET_FAILURE',
  'ACC_SETUP',
  'ACC_SETUP_SUCCESSFUL',
  'ACC_SETUP_FAILURE',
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
  'JOIN_ACCOUNT_SUCCESSFUL',
  'JOIN_ACCOUNT_FAILURE',
  'BROWSE_ACCOUNT',
  'BROWSE_ACCOUNT_SUCCESSFUL',
  'BROWSE_ACCOUNT_FAILURE',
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

export const answering =
  <P>(type: string) =>
  (payload: P, callback: OnAnswer = nothing) => ({type, payload, callback});

/** Their result goes to the store; a callback only learns that the wait is over, and why it failed. */
export const signingIn =
  <P>(type: string) =>
  (payload: P, callback?: OnAnswer) => ({type, payload, ...(callback && {callback})});

/** What tells the server who somebody is. */
export const loginActions = {
  SSOLogin: signingIn<SSOLoginRequest>(loginActionTypes.SSO_LOGIN),
  PasswordLogin: signingIn<PasswordLoginRequest>(loginActionTypes.PWD_LOGIN),
  ResetPassword: answering<{token: string; newPassword: string}>(loginActionTypes.PWD_RESET),
  userLogin: (emailId: string) => ({type: loginActionTypes.LOGIN, emailId}),
};
