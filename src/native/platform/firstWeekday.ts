import {getCalendars} from 'expo-localization';

/** Returns the first day of the week on this phone, from 0 for Sunday to 6 for Saturday. */
export const firstWeekday = () => ((getCalendars()[0]?.firstWeekday ?? 1) - 1) % 7;
