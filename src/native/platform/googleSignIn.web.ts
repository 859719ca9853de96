import type * as phone from './googleSignIn';

/** The browser build uses the local server, which signs in the demo user for any code. */
export const configureGoogleSignIn: typeof phone.configureGoogleSignIn = () => {};
export const googleAuthCode: typeof phone.googleAuthCode = async () => 'local-google-code';
