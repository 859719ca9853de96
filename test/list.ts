import {screen} from '@testing-library/react-native';
import {FlatList} from 'react-native';

/** The props of the only list on the screen. */
export const listProps = () => screen.UNSAFE_getByType(FlatList).props;

/** Scrolls the list so that these rows are on screen, counted from the newest. Tests have no real screen. */
export function scrollToRows(from = 0, to = Infinity) {
  const {data, onViewableItemsChanged, onScroll} = listProps();
  onScroll({nativeEvent: {contentOffset: {y: from * 50}}});
  const rows = data.map((item: object, index: number) => ({item, index}));
  onViewableItemsChanged({viewableItems: rows.slice(from, to)});
}
