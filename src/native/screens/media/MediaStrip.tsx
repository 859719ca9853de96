import {Image} from 'expo-image';
import {Component, createRef, type ReactElement} from 'react';
import {FlatList, Pressable, StyleSheet, View} from 'react-native';
import {FileTypeIcon} from '@/components/FileTypeIcon';
import {Icon} from '@/components/Icon';
import {useFileAddress} from '@/components/message/useFileAddress';
import {extensionOf} from '@/lib/fileNames';
import {smallDecoding} from './smallDecoding';

export interface StripItem {
  key: string;
  kind: string;
  /** A URL or a path on this phone. */
  picture?: string;
  filename?: string;
}

interface Props {
  items: readonly StripItem[];
  selected: number;
  /** The border colour of the selected tile. */
  frameColor: string;
  onPress: (index: number) => void;
  /** Shown after the last tile. */
  children?: ReactElement;
}

const TILE = 48;
const GAP = 16;
const LENGTH = TILE + GAP;
/** The distance between the left edge of the screen and the selected tile. */
const LEAD = 150;

const keyOf = ({key}: StripItem) => key;
const tileLayout = (_: unknown, index: number) => ({length: LENGTH, offset: GAP / 2 + LENGTH * index, index});

/**
 * The row of thumbnails below the pages. It's a list, because a board can have thousands of files, and only
 * the visible ones should be loaded.
 */
export class MediaStrip extends Component<Props> {
  private scroll = createRef<FlatList<StripItem>>();

  componentDidMount() {
    this.showSelected();
  }
  componentDidUpdate({selected}: Props) {
    if (selected !== this.props.selected) this.showSelected();
  }
  private showSelected = () =>
    this.scroll.current?.scrollToOffset({offset: Math.max(this.props.selected * LENGTH - LEAD, 0)});

  private renderTile = ({item: {key: _, ...item}, index}: {item: StripItem; index: number}) => {
    const {selected, frameColor, onPress} = this.props;
    return (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${index + 1}. ${item.filename ?? item.kind}`}
        accessibilityState={{selected: index === selected}}
        hitSlop={GAP / 2}
        onPress={() => onPress(index)}
        style={[styles.tile, index === selected && {borderColor: frameColor}]}
      >
        <Face {...item} />
      </Pressable>
    );
  };

  render() {
    const {items, selected, children} = this.props;
    return (
      <View style={styles.strip}>
        <FlatList
          ref={this.scroll}
          horizontal
          data={items}
          extraData={selected}
          keyExtractor={keyOf}
          renderItem={this.renderTile}
          getItemLayout={tileLayout}
          windowSize={5}
          showsHorizontalScrollIndicator={false}
          ListFooterComponent={children}
          contentContainerStyle={styles.row}
        />
      </View>
    );
  }
}

function Face({kind, picture, filename}: Omit<StripItem, 'key'>) {
  const source = useFileAddress(picture);
  if (kind !== 'image' && kind !== 'video') {
    return <FileTypeIcon type={extensionOf(filename)} width={30} height={37} />;
  }
  return (
    <>
      <Image
        source={source}
        contentFit="cover"
        cachePolicy="memory-disk"
        {...smallDecoding(source)}
        style={StyleSheet.absoluteFill}
      />
      {kind === 'video' && <Icon name="PlayWhite" size={24} />}
    </>
  );
}

const styles = StyleSheet.create({
  strip: {height: 78, backgroundColor: 'black'},
  row: {flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: GAP / 2},
  tile: {
    width: TILE,
    height: TILE,
    marginHorizontal: GAP / 2,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: 'black',
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
