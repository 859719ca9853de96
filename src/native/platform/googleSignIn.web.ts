import type * as phone from './googleSignIn';

/** The browser build talks to the local server, which takes any code for the demo user's. */
export const configureGoogleSignIn: typeof phone.configureGoogleSignIn = () => {};
export const googleAuthCode: typeof phone.googleAuthCode = async () => 'local-google-code';
