import {getRandomBytes} from 'expo-crypto';
import {AFTER_FIRST_UNLOCK, getItem, setItem} from 'expo-secure-store';

// A push that wakes the app on a locked phone has to read the session.
const readable = {keychainAccessible: AFTER_FIRST_UNLOCK};

/**
 * The key of the local databases in hexadecimal, 32 bytes followed by 16 of salt. It is made at first start, and when
 * the files were restored from another phone's backup without it: `beforeNew` removes what nobody can read again.
 */
export function databaseKey(beforeNew: () => void): string {
  const stored = getItem('databaseKey', readable);
  if (stored) return stored;
  const made = Array.from(getRandomBytes(48), byte => byte.toString(16).padStart(2, '0')).join('');
  // This fails while the storage is locked: then an older key may still come to light.
  setItem('databaseKey', made, readable);
  beforeNew();
  return made;
}
