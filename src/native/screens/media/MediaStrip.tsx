import {Image} from 'expo-image';
import {Component, createRef, type ReactNode} from 'react';
import {Pressable, ScrollView, StyleSheet, View} from 'react-native';
import {FileTypeIcon} from '@/components/FileTypeIcon';
import {Icon} from '@/components/Icon';
import {useFileAddress} from '@/components/message/useFileAddress';
import {extensionOf} from '@/lib/fileNames';

export interface StripItem {
  key: string;
  kind: string;
  /** An address, or a file of this phone. */
  picture?: string;
  filename?: string;
}

interface Props {
  items: readonly StripItem[];
  selected: number;
  /** The colour of the frame around the selected one. */
  frameColor: string;
  onPress: (index: number) => void;
  /** What follows the last one. */
  children?: ReactNode;
}

const TILE = 48;
const GAP = 16;
/** How far from the left edge the selected tile comes to rest. */
const LEAD = 150;

/** The small pictures under the pages. */
export class MediaStrip extends Component<Props> {
  private scroll = createRef<ScrollView>();

  componentDidMount() {
    this.showSelected();
  }
  componentDidUpdate({selected}: Props) {
    if (selected !== this.props.selected) this.showSelected();
  }
  private showSelected = () =>
    this.scroll.current?.scrollTo({x: Math.max(this.props.selected * (TILE + GAP) - LEAD, 0), y: 0});

  render() {
    const {items, selected, frameColor, onPress, children} = this.props;
    return (
      <View style={styles.strip}>
        <ScrollView
          ref={this.scroll}
          horizontal
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.row}
        >
          {items.map(({key, ...item}, index) => (
            <Pressable
              key={key}
              accessibilityRole="button"
              accessibilityLabel={`${index + 1}. ${item.filename ?? item.kind}`}
              accessibilityState={{selected: index === selected}}
              hitSlop={GAP / 2}
              onPress={() => onPress(index)}
              style={[styles.tile, index === selected && {borderColor: frameColor}]}
            >
              <Face {...item} />
            </Pressable>
          ))}
          {children}
        </ScrollView>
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
      <Image source={source} contentFit="cover" cachePolicy="memory-disk" style={StyleSheet.absoluteFill} />
      {kind === 'video' && <Icon name="PlayWhite" size={24} />}
    </>
  );
}

const styles = StyleSheet.create({
  strip: {height: 78, backgroundColor: 'black'},
  row: {flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: GAP, gap: GAP},
  tile: {
    width: TILE,
    height: TILE,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: 'black',
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
