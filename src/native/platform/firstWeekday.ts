import {getCalendars} from 'expo-localization';

/** The day that weeks begin with on this phone, from 0 for Sunday to 6 for Saturday. */
export const firstWeekday = () => ((getCalendars()[0]?.firstWeekday ?? 1) - 1) % 7;
