import {Component, createRef} from 'react';
import {Pressable, StyleSheet} from 'react-native';
import {ActionOptionItem} from '@/components/ActionOptionItem';
import {BottomUpModal} from '@/components/BottomUpModal';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {SEARCH_SORTS, type SearchSort} from './searchTabs';

interface Props {
  /** The sort order of the current tab. The default is "Best match". */
  chosen?: SearchSort;
  sort: (order: SearchSort) => void;
}

export class SearchSortSheet extends Component<Props> {
  private sheet = createRef<BottomUpModal>();
  open = () => this.sheet.current?.open();

  private choose(order: SearchSort) {
    this.props.sort(order);
    this.sheet.current?.close();
  }

  render() {
    const {chosen = SEARCH_SORTS[0]} = this.props;
    return (
      <BottomUpModal ref={this.sheet} height={340}>
        <ActionOptionItem itemType="header" title="Sort" />
        {SEARCH_SORTS.map(order => (
          <Pressable
            key={order.id}
            accessibilityRole="button"
            aria-selected={order === chosen}
            onPress={() => this.choose(order)}
            style={({pressed}) => [styles.row, order === chosen && styles.chosen, pressed && styles.pressed]}
          >
            <Text style={styles.text}>{order.text}</Text>
            {order === chosen && <Icon name="qn-tick" size={20} color={colors.blue} />}
          </Pressable>
        ))}
      </BottomUpModal>
    );
  }
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', minHeight: 48, paddingHorizontal: 16},
  chosen: {backgroundColor: colors.grey},
  pressed: {opacity: 0.5},
  text: {flex: 1, fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
});
