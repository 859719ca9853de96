import {useEffect} from 'react';
import {useDispatch} from 'react-redux';
import {showPermissionsAlert} from '@/lib/permissionsAlert';
import {configureGoogleSignIn, googleAuthCode} from '@/platform/googleSignIn';
import {requestPermissions} from '@/platform/permissions';
import {appSettings, serverConfig} from '@/platform/serverConfig';
import {accountActions} from '@/store/actions/signin';
import {azure_scopes, google_scopes, REDIRECT_URL, SSO_365, SSO_GOOGLE} from '@/store/loginConstants';
import {useRequest} from './useRequest';

export const googleSignInConfig = {
  webClientId: appSettings.googleWebClientId,
  iosClientId: appSettings.googleIosClientId,
};

/** Returns the URL of the sign-in page for Microsoft accounts. */
export function ssoLoginUrl(username?: string): string {
  const url =
    `${serverConfig.appServer}api/1.1/sso/login?connection=${SSO_365}` +
    `&redirect_url=${REDIRECT_URL}&scope=${encodeURI(azure_scopes)}`;
  return username ? `${url}&username=${encodeURIComponent(username).replace(/%40/g, '@')}` : url;
}

/**
 * The Google sign-in also asks for access to contacts. On Android, this needs the permission to read
 * contacts.
 */
async function mayReadContacts(): Promise<boolean> {
  const {contacts} = await requestPermissions('contacts');
  if (contacts === 'never_ask_again') showPermissionsAlert('contacts', 'Contacts');
  return contacts === 'granted';
}

export function useGoogleSignIn() {
  const dispatch = useDispatch();
  const {isWaiting, ask} = useRequest();

  useEffect(() => configureGoogleSignIn({...googleSignInConfig, scopes: google_scopes}), []);

  const signInWithGoogle = async () => {
    try {
      const auth_code = (await mayReadContacts()) && (await googleAuthCode());
      if (!auth_code) return;
      ask(callback => dispatch(accountActions.SSOLogin({auth_code, provider: SSO_GOOGLE}, callback)));
    } catch {
      // The user has cancelled, or Google has shown the error itself.
    }
  };
  return {isWaiting, signInWithGoogle};
}
