import {nothing} from '@/lib/empty';
import {answering, loginActions, loginActionTypes as types, signingIn, type OnAnswer} from './login';

interface AccountRequest {
  accountId: string;
  session: string;
  emailId?: string;
}

/** What a person asks for before and while signing in, and about the accounts they belong to. */
export const accountActions = {
  PasswordLogin: loginActions.PasswordLogin,
  SSOLogin: loginActions.SSOLogin,
  createTokenForAccount: signingIn<AccountRequest>(types.CREATE_TOKEN_FOR_ACCOUNT),

  signup: answering<{firstName: string; lastName: string; password: string; emailId: string}>(types.SIGNUP),
  resendVerificationLink: answering<{emailId: string}>(types.RESEND_VERIFY_LINK),
  forgotPassword: answering<{emailId: string}>(types.FORGOT_PWD),
  resetPassword: loginActions.ResetPassword,

  browseAccount: (callback: OnAnswer = nothing, about: {session?: string; isQuiet?: boolean} = {}) => ({
    type: types.BROWSE_ACCOUNT,
    payload: about,
    callback,
  }),
  joinAccount: answering<AccountRequest>(types.JOIN_ACCOUNT),
  acceptInvitedAccount: answering<AccountRequest>(types.ACCEPT_INVITED_ACCOUNT),
  setDefaultAccount: answering<{defaultAccountId: string}>(types.SET_DEFAULT_ACCOUNT),
  createAccount: answering<{payload: Record<string, unknown>; session: string}>(types.CREATE_ACCOUNT),
  checkStatusOfAccount: answering<AccountRequest>(types.ACC_SETUP),
  profilePreference: answering<{payload: {specs: string[]}; session: string}>(types.PROFILE_PREFERENCE),
  getInvitiesList: (text: string) => ({type: types.INVITES_LIST, payload: text}),
};
