import defaults from '../../../settings';

// The bundler replaces `process.env.EXPO_PUBLIC_…` only where the whole name is spelled out.
const settings = {
  appServer: process.env.EXPO_PUBLIC_APP_SERVER ?? defaults.EXPO_PUBLIC_APP_SERVER,
  presenceServer: process.env.EXPO_PUBLIC_PRESENCE_SERVER ?? defaults.EXPO_PUBLIC_PRESENCE_SERVER,
  botServer: process.env.EXPO_PUBLIC_BOT_SERVER ?? defaults.EXPO_PUBLIC_BOT_SERVER,
  privacy: process.env.EXPO_PUBLIC_PRIVACY_URL ?? defaults.EXPO_PUBLIC_PRIVACY_URL,
  termsOfService: process.env.EXPO_PUBLIC_TERMS_URL ?? defaults.EXPO_PUBLIC_TERMS_URL,
  deepLinkHost: process.env.EXPO_PUBLIC_DEEP_LINK_HOST ?? defaults.EXPO_PUBLIC_DEEP_LINK_HOST,
  emojiUrl: process.env.EXPO_PUBLIC_EMOJI_URL ?? defaults.EXPO_PUBLIC_EMOJI_URL,
  googleWebClientId:
    process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID ?? defaults.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID,
  googleIosClientId:
    process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID ?? defaults.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID,
  clientId: process.env.EXPO_PUBLIC_CLIENT_ID ?? defaults.EXPO_PUBLIC_CLIENT_ID,
  clientSecret: process.env.EXPO_PUBLIC_CLIENT_SECRET ?? defaults.EXPO_PUBLIC_CLIENT_SECRET,
  geocodingKey: process.env.EXPO_PUBLIC_GEOCODING_KEY ?? defaults.EXPO_PUBLIC_GEOCODING_KEY,
};

const {appServer, presenceServer, botServer, privacy, termsOfService, ...others} = settings;

/** The addresses of the organisation's servers; every one ends with "/". */
export const serverConfig = {
  appServer,
  presenceServer,
  botServer,
  privacy,
  termsOfService,
  identifier: 'com.zolva.v2',
};

/** The other settings of the build. */
export const appSettings = others;
