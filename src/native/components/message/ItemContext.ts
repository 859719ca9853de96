import {createContext, useContext} from 'react';
import {spokenLongPress, type SpokenAction} from '../SpokenArea';

/** The message, post or comment to which a text, link or file belongs. */
export interface Item {
  /** Opens the item. Undefined if it can't be opened. */
  onPress?: () => void;
  /**
   * Opens the options of the item. Links need it, because they receive their touches before the item does.
   * Without it, a long press on a link would open the link.
   */
  onLongPress?: () => void;
  /** The author's name, if it isn't shown as text. Screen readers speak it. */
  author?: string;
}

export const ItemContext = createContext<Item>({});

/** Returns the actions that screen readers offer for a text of the item. */
export function itemActions({onPress, onLongPress}: Item): SpokenAction[] {
  const open = onPress && {name: 'activate', label: 'Open', act: onPress};
  const options = onLongPress && {name: 'longpress', label: 'Options', act: onLongPress};
  const tap = open ?? (options && {...options, name: 'activate'});
  return [tap, options].filter(action => !!action);
}

/** Returns props for a button in the item. With them, screen readers speak the author and offer the options. */
export function useItemButton() {
  const {author, onLongPress} = useContext(ItemContext);
  return {accessibilityHint: author && `From ${author}`, ...spokenLongPress(onLongPress)};
}
