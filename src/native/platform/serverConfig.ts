import defaults from '../../../settings';

// In browser tests each page has its own local server, whose URL is in `localServer`.
const ownServer = __DEV__ && (globalThis as {localServer?: string}).localServer;
const localDefault = (name: keyof typeof defaults) =>
  ownServer ? defaults[name].replace('http://localhost:4000/', ownServer) : undefined;

// Callers have to pass the environment variable as `value`, because the bundler only replaces
// `process.env.EXPO_PUBLIC_…` if the full name is written out.
const setting = (name: keyof typeof defaults, value: string | undefined) =>
  localDefault(name) ?? value ?? defaults[name];

/**
 * The URLs of the organisation's servers and legal texts, and the app's identifier. The URLs of servers end
 * with "/".
 */
export const serverConfig = {
  appServer: setting('EXPO_PUBLIC_APP_SERVER', process.env.EXPO_PUBLIC_APP_SERVER),
  presenceServer: setting('EXPO_PUBLIC_PRESENCE_SERVER', process.env.EXPO_PUBLIC_PRESENCE_SERVER),
  botServer: setting('EXPO_PUBLIC_BOT_SERVER', process.env.EXPO_PUBLIC_BOT_SERVER),
  privacy: setting('EXPO_PUBLIC_PRIVACY_URL', process.env.EXPO_PUBLIC_PRIVACY_URL),
  termsOfService: setting('EXPO_PUBLIC_TERMS_URL', process.env.EXPO_PUBLIC_TERMS_URL),
  identifier: 'com.zolva.v2',
};

/** The other settings of the build. */
export const appSettings = {
  botSocketPlaceholder: setting(
    'EXPO_PUBLIC_BOT_SOCKET_PLACEHOLDER',
    process.env.EXPO_PUBLIC_BOT_SOCKET_PLACEHOLDER,
  ),
  webClient: setting('EXPO_PUBLIC_WEB_CLIENT', process.env.EXPO_PUBLIC_WEB_CLIENT),
  companyDomain: setting('EXPO_PUBLIC_COMPANY_DOMAIN', process.env.EXPO_PUBLIC_COMPANY_DOMAIN),
  deepLinkHost: setting('EXPO_PUBLIC_DEEP_LINK_HOST', process.env.EXPO_PUBLIC_DEEP_LINK_HOST),
  feedbackBoard: setting('EXPO_PUBLIC_FEEDBACK_URL', process.env.EXPO_PUBLIC_FEEDBACK_URL),
  emojiUrl: setting('EXPO_PUBLIC_EMOJI_URL', process.env.EXPO_PUBLIC_EMOJI_URL),
  resultPicture: setting('EXPO_PUBLIC_RESULT_PICTURE', process.env.EXPO_PUBLIC_RESULT_PICTURE),
  googleWebClientId: setting(
    'EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID',
    process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID,
  ),
  googleIosClientId: setting(
    'EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID',
    process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID,
  ),
  clientId: setting('EXPO_PUBLIC_CLIENT_ID', process.env.EXPO_PUBLIC_CLIENT_ID),
  clientSecret: setting('EXPO_PUBLIC_CLIENT_SECRET', process.env.EXPO_PUBLIC_CLIENT_SECRET),
  mapSearch: setting('EXPO_PUBLIC_MAP_SEARCH_URL', process.env.EXPO_PUBLIC_MAP_SEARCH_URL),
  geocodingKey: setting('EXPO_PUBLIC_GEOCODING_KEY', process.env.EXPO_PUBLIC_GEOCODING_KEY),
};
