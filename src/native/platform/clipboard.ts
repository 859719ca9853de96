import {setStringAsync} from 'expo-clipboard';

/** Copies a text to the clipboard. Returns false if the system refuses. */
export const copyText = (text: string) => setStringAsync(text).catch(() => false);
