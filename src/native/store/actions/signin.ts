import {nothing} from '@/lib/empty';
import {loginActions, loginActionTypes as types, type OnAnswer} from './login';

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
    type: types.CREATE_TOKEN_FOR_ACCOUNT,
    payload,
    callback,
  }),

  signup: (
    payload: {firstName: string; lastName: string; password: string; emailId: string},
    callback: OnAnswer = nothing,
  ) => ({type: types.SIGNUP, payload, callback}),
  resendVerificationLink: (payload: {emailId: string}, callback: OnAnswer = nothing) => ({
    type: types.RESEND_VERIFY_LINK,
    payload,
    callback,
  }),
  forgotPassword: (payload: {emailId: string}, callback: OnAnswer = nothing) => ({
    type: types.FORGOT_PWD,
    payload,
    callback,
  }),
  resetPassword: loginActions.ResetPassword,

  browseAccount: (callback: OnAnswer = nothing, about: {session?: string; isQuiet?: boolean} = {}) => ({
    type: types.BROWSE_ACCOUNT,
    payload: about,
    callback,
  }),
  joinAccount: (payload: AccountRequest, callback: OnAnswer = nothing) => ({
    type: types.JOIN_ACCOUNT,
    payload,
    callback,
  }),
  acceptInvitedAccount: (payload: AccountRequest, callback: OnAnswer = nothing) => ({
    type: types.ACCEPT_INVITED_ACCOUNT,
    payload,
    callback,
  }),
  setDefaultAccount: (payload: {defaultAccountId: string}, callback: OnAnswer = nothing) => ({
    type: types.SET_DEFAULT_ACCOUNT,
    payload,
    callback,
  }),
  verifyAccount: (payload: {emailId: string}, callback: OnAnswer = nothing) => ({
    type: types.VERIFY_ACCOUNT,
    payload,
    callback,
  }),
  createAccount: (
    payload: {payload: Record<string, unknown>; session: string},
    callback: OnAnswer = nothing,
  ) => ({type: types.CREATE_ACCOUNT, payload, callback}),
  checkStatusOfAccount: (payload: AccountRequest, callback: OnAnswer = nothing) => ({
    type: types.ACC_SETUP,
    payload,
    callback,
  }),
  profilePreference: (
    payload: {payload: {specs: string[]}; session: string},
    callback: OnAnswer = nothing,
  ) => ({type: types.PROFILE_PREFERENCE, payload, callback}),
  getInvitiesList: (text: string) => ({type: types.INVITES_LIST, payload: text}),
};
