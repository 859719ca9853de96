import {APP_NAME} from '../sharedConstants';

export const ZolvaApp = {name: 'ZolvaApp', displayName: APP_NAME} as const;
/** The prefix of links that open the app. */
export const OSMET_PREFIX = 'plenvo://';
export const SSO_365_EXCHAGE = 'ews';
