import {getLocales} from 'expo-localization';

/** The two-letter code of the language the phone is set to. */
export const deviceLanguage = () => getLocales()[0]?.languageCode ?? undefined;
