import {setStringAsync} from 'expo-clipboard';

/** Puts a text on the system clipboard; false when the system refuses. */
export const copyText = (text: string) => setStringAsync(text).catch(() => false);
