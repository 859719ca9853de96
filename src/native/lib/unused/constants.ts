import {APP_NAME} from '../sharedConstants';

// Names that nothing reads.

export const ZolvaApp = {name: 'ZolvaApp', displayName: APP_NAME} as const;
/** The links that belong to the app. */
export const OSMET_PREFIX = 'plenvo://';
export const SSO_365_EXCHAGE = 'ews';
