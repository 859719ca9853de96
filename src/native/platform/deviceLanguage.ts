import {getLocales} from 'expo-localization';

/** Returns the two-letter code of the phone's language. */
export const deviceLanguage = () => getLocales()[0]?.languageCode ?? undefined;
