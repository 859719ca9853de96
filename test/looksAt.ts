import {screen} from '@testing-library/react-native';
import {FlatList} from 'react-native';

/** The only list that is drawn. */
export const drawnList = () => screen.UNSAFE_getByType(FlatList).props;

/** These rows of it stand on the screen, counted from the newest: tests have none. */
export function looksAt(from = 0, to = Infinity) {
  const {data, onViewableItemsChanged} = drawnList();
  const rows = data.map((item: object, index: number) => ({item, index}));
  onViewableItemsChanged({viewableItems: rows.slice(from, to)});
}
