import {ar} from './ar';
import {en} from './en';
import {ja} from './ja';

/** The translations by language code. Japanese has the code "jp" here. */
export const translations = {
  en: {translation: en},
  ar: {translation: ar},
  jp: {translation: ja},
};
