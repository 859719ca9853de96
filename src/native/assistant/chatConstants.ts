import {Platform} from 'react-native';

export const MIN_COMPOSER_HEIGHT = Platform.select({ios: 33, android: 41, default: 34});
export const MAX_COMPOSER_HEIGHT = 200;
export const DEFAULT_PLACEHOLDER = 'Ask anything';
/** Names of the localized formats in `formatInChat`. In English they give "Mar 7, 2025" and "8:05 PM". */
export const DATE_FORMAT = 'll';
export const TIME_FORMAT = 'LT';
/** Format of the date above the first message of each day, such as "Mo, 15 Jan". */
export const DAY_LABEL_FORMAT = 'EEEEEE, d MMM';
