// All settings of the app. app.config.ts checks them for production builds,
// src/native/platform/serverConfig.ts reads them, and .env.example explains them.
const LOCAL = 'http://localhost:4000/';

/** The value of each setting in development, for the local server. */
module.exports = {
  EXPO_PUBLIC_APP_SERVER: LOCAL,
  EXPO_PUBLIC_PRESENCE_SERVER: LOCAL,
  EXPO_PUBLIC_BOT_SERVER: LOCAL,
  EXPO_PUBLIC_BOT_SOCKET_PLACEHOLDER: 'ws://bot.invalid:80',
  EXPO_PUBLIC_WEB_CLIENT: `${LOCAL}client/`,
  EXPO_PUBLIC_PRIVACY_URL: `${LOCAL}pages/privacy`,
  EXPO_PUBLIC_TERMS_URL: `${LOCAL}pages/terms`,
  EXPO_PUBLIC_COMPANY_DOMAIN: 'example.com',
  EXPO_PUBLIC_DEEP_LINK_HOST: 'localhost',
  EXPO_PUBLIC_FEEDBACK_URL: `${LOCAL}pages/feedback/`,
  EXPO_PUBLIC_EMOJI_URL: `${LOCAL}emoji/`,
  EXPO_PUBLIC_RESULT_PICTURE: `${LOCAL}emoji/1f4c4.svg`,
  EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID: 'local-web-client',
  EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID: 'local-ios-client.apps.googleusercontent.com',
  EXPO_PUBLIC_CLIENT_ID: 'local-client',
  EXPO_PUBLIC_CLIENT_SECRET: 'local-secret',
  EXPO_PUBLIC_MAP_SEARCH_URL: `${LOCAL}pages/map/`,
  EXPO_PUBLIC_GEOCODING_KEY: 'local-key',
  GOOGLE_SERVICES_FILE: './test/google-services.json',
  BUILD_NUMBER: '1',
};
