import {v1, v4} from 'uuid';
import {randomBytes} from '@/platform/random';

/** Returns a random UUID. */
export const uuid = () => v4({random: randomBytes(16)});

const newIds = new Set<string>();
/** Returns a UUID that starts with the current time. */
export function timeUuid() {
  const id = v1({random: randomBytes(16)});
  newIds.add(id);
  return id;
}
/** Whether `timeUuid` has returned this id since the app started. */
export const isNewId = (id: string) => newIds.has(id);

/**
 * Creates short random ids, for example for the parts of a message. They can repeat, so use `uuid` if an id
 * must be unique.
 */
export const IdGenerator = {
  generateId: (length?: number) => Math.random().toString(36).slice(2).slice(0, length),
};
export const generateId = IdGenerator.generateId;

const randomDigit = () => Math.floor(Math.random() * 16);

/** Replaces each "x" in a pattern with a random hexadecimal digit, and each "y" with a digit from 8 to b. */
export const getUID = (pattern = 'xxxxyx') =>
  pattern.replace(/[xy]/g, place =>
    (place === 'x' ? randomDigit() : (randomDigit() & 0x3) | 0x8).toString(16),
  );
