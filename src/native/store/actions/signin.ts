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

interface AccountRequest {
  accountId: string;
  session: string;
  emailId?: string;
}

/** What a person asks for before and while signing in, and about the accounts they belong to. */
export const accountActions = {
  PasswordLogin: loginActions.PasswordLogin,
  SSOLogin: loginActions.SSOLogin,
  createTokenForAccount: (payload: AccountRequest, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.CREATE_TOKEN_FOR_ACCOUNT,
    payload,
    callback,
  }),

  signup: (
    payload: {firstName: string; lastName: string; password: string; emailId: string},
    callback: OnAnswer = nothing,
  ) => ({type: loginActionTypes.SIGNUP, payload, callback}),
  resendVerificationLink: (payload: {emailId: string}, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.RESEND_VERIFY_LINK,
    payload,
    callback,
  }),
  forgotPassword: (payload: {emailId: string}, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.FORGOT_PWD,
    payload,
    callback,
  }),
  resetPassword: loginActions.ResetPassword,

  browseAccount: (callback: OnAnswer = nothing, about: {session?: string; isQuiet?: boolean} = {}) => ({
    type: loginActionTypes.BROWSE_ACCOUNT,
    payload: about,
    callback,
  }),
  joinAccount: (payload: AccountRequest, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.JOIN_ACCOUNT,
    payload,
    callback,
  }),
  acceptInvitedAccount: (payload: AccountRequest, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.ACCEPT_INVITED_ACCOUNT,
    payload,
    callback,
  }),
  setDefaultAccount: (payload: {defaultAccountId: string}, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.SET_DEFAULT_ACCOUNT,
    payload,
    callback,
  }),
  verifyAccount: (payload: {emailId: string}, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.VERIFY_ACCOUNT,
    payload,
    callback,
  }),
  createAccount: (
    payload: {payload: Record<string, unknown>; session: string},
    callback: OnAnswer = nothing,
  ) => ({type: loginActionTypes.CREATE_ACCOUNT, payload, callback}),
  checkStatusOfAccount: (payload: AccountRequest, callback: OnAnswer = nothing) => ({
    type: loginActionTypes.ACC_SETUP,
    payload,
    callback,
  }),
  profilePreference: (
    payload: {payload: {specs: string[]}; session: string},
    callback: OnAnswer = nothing,
  ) => ({type: loginActionTypes.PROFILE_PREFERENCE, payload, callback}),
  getInvitiesList: (text: string) => ({type: loginActionTypes.INVITES_LIST, payload: text}),
};
