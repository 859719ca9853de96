import {GoogleSignin} from '@react-native-google-signin/google-signin';

interface Settings {
  webClientId: string;
  iosClientId: string;
  scopes: string[];
}

/** The last call holds. The app server gets a code that lasts, so the user is asked for consent each time. */
export const configureGoogleSignIn = (settings: Settings) =>
  GoogleSignin.configure({...settings, offlineAccess: true, forceCodeForRefreshToken: true, accountName: ''});

/** Lets the user choose a Google account; gives the code with which the app server signs them in. */
export async function googleAuthCode(): Promise<string | undefined> {
  await GoogleSignin.hasPlayServices();
  return (await GoogleSignin.signIn()).data?.serverAuthCode ?? undefined;
}
