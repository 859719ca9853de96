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
