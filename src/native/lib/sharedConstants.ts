import {appSettings} from '@/platform/serverConfig';

/** The name users know the app by. */
export const APP_NAME = 'Plenvo';

/** An emoji's picture lies here under its code and ".png". */
export const JOYPIXEL_URL = appSettings.emojiUrl;
