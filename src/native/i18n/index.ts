import i18next from 'i18next';
import {initReactI18next} from 'react-i18next';
import {deviceLanguage} from '@/platform/deviceLanguage';
import {translations} from './translations';

export const i18n = i18next.createInstance();

i18n
  .use({type: 'languageDetector', detect: deviceLanguage})
  .use(initReactI18next)
  .init({
    debug: false,
    lng: 'en',
    fallbackLng: 'en',
    resources: translations,
    initAsync: false,
    // Many screens pass their English text as the key: a colon in it separates nothing.
    nsSeparator: false,
    returnedObjectHandler: key => key,
    interpolation: {escapeValue: false},
    react: {
      useSuspense: false,
      bindI18n: 'languageChanged loaded',
      bindI18nStore: 'added removed',
      nsMode: 'default',
    },
  });

/** The text of a key, with `{{name}}` filled from the values; a key without a text is shown as it is. */
export const t = (key: string, values?: Record<string, unknown>): string => i18n.t(key, values);
