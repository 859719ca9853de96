import {appSettings} from '@/platform/serverConfig';

export const APP_NAME = 'Plenvo';

/** The base URL of the emoji pictures. The file name is the emoji's code and ".png". */
export const JOYPIXEL_URL = appSettings.emojiUrl;

/** The longest time in ms between the two taps of a double tap. */
export const DOUBLE_TAP_MS = 300;
