import {getRandomValues} from 'expo-crypto';

/** Returns cryptographically secure random bytes, for ids that must be unique. */
export const randomBytes = (count: number) => getRandomValues(new Uint8Array(count));
