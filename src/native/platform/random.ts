import {getRandomValues} from 'expo-crypto';

/** Random bytes fit for ids that must never meet. */
export const randomBytes = (count: number) => getRandomValues(new Uint8Array(count));
