import {appSettings} from '@/platform/serverConfig';

export const APP_NAME = 'Plenvo';

/** The base URL of the emoji pictures. The file name is the emoji's code and ".png". */
export const JOYPIXEL_URL = appSettings.emojiUrl;
