import {appSettings} from '@/platform/serverConfig';

/** The name users know the app by. */
export const APP_NAME = 'Plenvo';

/** What the entry registers the root component under. */
export const ZolvaApp = {name: 'ZolvaApp', displayName: APP_NAME} as const;

/** An emoji's picture lies here under its code and ".png". */
export const JOYPIXEL_URL = appSettings.emojiUrl;
