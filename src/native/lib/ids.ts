import {v1, v4} from 'uuid';
import {randomBytes} from '@/platform/random';

/** A random id that is unique everywhere. */
export const uuid = () => v4({random: randomBytes(16)});

/** A unique id that begins with the time at which it was made. */
export const timeUuid = () => v1({random: randomBytes(16)});

/** Short random ids for parts of a message and rows of one list; not unique everywhere. */
export const IdGenerator = {
  generateId: (length?: number) => Math.random().toString(36).slice(2).slice(0, length),
};
export const generateId = IdGenerator.generateId;

const randomDigit = () => Math.floor(Math.random() * 16);

/** Fills a pattern with random hexadecimal digits: "x" any, "y" from 8 to b. */
export const getUID = (pattern = 'xxxxyx') =>
  pattern.replace(/[xy]/g, place =>
    (place === 'x' ? randomDigit() : (randomDigit() & 0x3) | 0x8).toString(16),
  );
