import {createContext, useContext} from 'react';
import {spokenActions, type SpokenAction} from '../SpokenArea';

/** What texts, links and files know about the message, post or comment that contains them. */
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

const optionsOf = ({onLongPress}: Item): SpokenAction[] =>
  onLongPress ? [{name: 'longpress', label: 'Options', act: onLongPress}] : [];

/** Returns what screen readers can do with a text of the item. */
export function itemActions(item: Item): SpokenAction[] {
  const {onPress, onLongPress} = item;
  const act = onPress ?? onLongPress;
  if (!act) return [];
  return [{name: 'activate', label: onPress ? 'Open' : 'Options', act}, ...optionsOf(item)];
}

/** Returns props for a button in the item. With them, screen readers speak the author and offer the options. */
export function useItemButton() {
  const item = useContext(ItemContext);
  return {accessibilityHint: item.author && `From ${item.author}`, ...spokenActions(optionsOf(item))};
}
