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
    // Many screens use their English text as the key. It can contain a colon, which would otherwise separate
    // a namespace.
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

/**
 * Returns the translation of a key, with `{{name}}` replaced by the given value. A key without a translation
 * is returned unchanged.
 */
export const t = (key: string, values?: Record<string, unknown>): string => i18n.t(key, values);
