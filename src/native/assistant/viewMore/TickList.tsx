import {FlatList, StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {CheckRow} from '../templates/CheckRow';
import {isSelected, type Selection} from './selection';

interface Props {
  items: unknown;
  selection: Selection;
  boxColor?: string;
}

/** A list of items with checkboxes. */
export const TickList = ({items, selection, boxColor}: Props) => (
  <FlatList
    data={objectsOf<Fields>(items)?.filter(({title}) => textOf(title))}
    extraData={selection}
    initialNumToRender={30}
    keyExtractor={(_, index) => String(index)}
    contentContainerStyle={styles.list}
    renderItem={({item}) => {
      const isChecked = isSelected(selection, item);
      return (
        <CheckRow
          text={textOf(item.title)}
          isChecked={isChecked}
          onToggle={() => selection.setSeletedSlot(item, !isSelected(selection, item))}
          boxColor={boxColor}
          style={[styles.row, isChecked && styles.ticked]}
          textStyle={styles.text}
        />
      );
    }}
  />
);

const styles = StyleSheet.create({
  list: {paddingBottom: normalize(40)},
  row: {minHeight: 48, paddingHorizontal: 16},
  ticked: {backgroundColor: colors.blueLight},
  text: {fontSize: normalize(16), color: colors.color_202124},
});
