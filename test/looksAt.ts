import {screen} from '@testing-library/react-native';
import {FlatList} from 'react-native';

/** The props of the only list on the screen. */
export const drawnList = () => screen.UNSAFE_getByType(FlatList).props;

/**
 * Tells the list that these rows are visible, counted from the newest. Tests have no screen, so the list
 * can't find out by itself.
 */
export function looksAt(from = 0, to = Infinity) {
  const {data, onViewableItemsChanged} = drawnList();
  const rows = data.map((item: object, index: number) => ({item, index}));
  onViewableItemsChanged({viewableItems: rows.slice(from, to)});
}
