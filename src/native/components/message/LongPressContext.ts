import {createContext} from 'react';

/**
 * The long press handler of the surrounding message, post or comment. Links need it, because they receive
 * their touches before the message does. Without it, a long press on a link would open the link.
 */
export const LongPressContext = createContext<(() => void) | undefined>(undefined);
