import {nothing} from '@/lib/actionTypes';
import {loginActionTypes as types} from './login';

/** What the server has answered; `data` is missing when no answer came. */
export interface Answer {
  status: boolean;
  data?: any;
}
export type OnAnswer = (answer: Answer) => void;

export interface PasswordLoginRequest {
  username: string;
  password: string;
  grant_type: 'password';
  scope: 'friends';
  client_id: string;
  client_secret: string;
}

export type SSOLoginRequest =
  | {provider: 'google'; auth_code: string}
  | {provider: 'AzureAD'; id_token: string; scope: string; emailId?: string};

interface AccountRequest {
  accountId: string;
  session: string;
  emailId?: string;
}

const answering =
  <P>(type: string) =>
  (payload: P, callback: OnAnswer = nothing) => ({type, payload, callback});

/** Their result goes to the store; a callback only learns that the wait is over, and why it failed. */
const signingIn =
  <P>(type: string) =>
  (payload: P, callback?: OnAnswer) => ({type, payload, ...(callback && {callback})});

/** What a person asks for before and while signing in, and about the accounts they belong to. */
export const accountActions = {
  PasswordLogin: signingIn<PasswordLoginRequest>(types.PWD_LOGIN),
  SSOLogin: signingIn<SSOLoginRequest>(types.SSO_LOGIN),
  createTokenForAccount: signingIn<AccountRequest>(types.CREATE_TOKEN_FOR_ACCOUNT),

  signup: answering<{firstName: string; lastName: string; password: string; emailId: string}>(types.SIGNUP),
  resendVerificationLink: answering<{emailId: string}>(types.RESEND_VERIFY_LINK),
  verifyAccount: answering<Record<string, unknown>>(types.VERIFY_ACCOUNT),
  forgotPassword: answering<{emailId: string}>(types.FORGOT_PWD),
  resetPassword: answering<{token: string; newPassword: string}>(types.PWD_RESET),

  browseAccount: (callback: OnAnswer = nothing) => ({type: types.BROWSE_ACCOUNT, callback}),
  joinAccount: answering<AccountRequest>(types.JOIN_ACCOUNT),
  acceptInvitedAccount: answering<AccountRequest>(types.ACCEPT_INVITED_ACCOUNT),
  setDefaultAccount: answering<{defaultAccountId: string}>(types.SET_DEFAULT_ACCOUNT),
  createAccount: answering<{payload: Record<string, unknown>; session: string}>(types.CREATE_ACCOUNT),
  checkStatusOfAccount: answering<AccountRequest>(types.ACC_SETUP),
  profilePreference: answering<{payload: {specs: string[]}; session: string}>(types.PROFILE_PREFERENCE),
  getInvitiesList: (text: string) => ({type: types.INVITES_LIST, payload: text}),
};
