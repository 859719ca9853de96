import {createContext} from 'react';

/**
 * What holding a message, post or comment does. A link takes every touch for itself, so it has to do the same: else
 * it would open when the finger leaves it, and an item that is all link couldn't be held.
 */
export const WhenHeld = createContext<(() => void) | undefined>(undefined);
