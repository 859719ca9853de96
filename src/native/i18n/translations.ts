import {ar} from './ar';
import {en} from './en';
import {ja} from './ja';

/** Language code -> its texts. Japanese goes by "jp" here. */
export const translations = {
  en: {translation: en},
  ar: {translation: ar},
  jp: {translation: ja},
};
