import {memo, useMemo, useState} from 'react';
import {FlatList, Pressable, StyleSheet, Text as PlatformText, View} from 'react-native';
import {colors} from '@/lib/colors';
import {findEmoji, type CatalogueEmoji} from '@/lib/emojiCatalogue';
import {normalize} from '@/lib/normalize';
import {SearchBox} from './SearchBox';
import {Text} from './Text';
import {useSearchedList} from './useSearchedList';

const COLUMNS = 8;

/** A grid of all emoji with a search box. It fills the height of its parent. */
export function EmojiGrid({onChoose}: {onChoose: (emoji: CatalogueEmoji) => void}) {
  const [text, setText] = useState('');
  const list = useSearchedList(text);
  const rows = useMemo(() => {
    const found = findEmoji(text);
    return Array.from({length: Math.ceil(found.length / COLUMNS)}, (_, row) =>
      found.slice(row * COLUMNS, (row + 1) * COLUMNS),
    );
  }, [text]);
  return (
    <View style={styles.fill}>
      <SearchBox value={text} onChangeText={setText} maxLength={15} placeholder="Search emoji..." />
      <FlatList
        ref={list}
        data={rows}
        keyExtractor={row => row[0].unicode}
        renderItem={({item}) => <Row emojis={item} onChoose={onChoose} />}
        getItemLayout={(_, index) => ({length: ROW_HEIGHT, offset: ROW_HEIGHT * index, index})}
        initialNumToRender={8}
        maxToRenderPerBatch={4}
        windowSize={9}
        removeClippedSubviews
        ListEmptyComponent={<Text style={styles.nothing}>No match found!</Text>}
      />
    </View>
  );
}

const Row = memo(function Row({
  emojis,
  onChoose,
}: {
  emojis: CatalogueEmoji[];
  onChoose: (emoji: CatalogueEmoji) => void;
}) {
  return (
    <View style={styles.row}>
      {Array.from({length: COLUMNS}, (_, at) => {
        const emoji = emojis[at];
        return emoji ? (
          <Pressable
            key={at}
            onPress={() => onChoose(emoji)}
            accessibilityRole="button"
            accessibilityLabel={emoji.character}
            style={({pressed}) => [styles.cell, pressed && styles.pressed]}
          >
            <PlatformText allowFontScaling={false} style={styles.emoji}>
              {emoji.character}
            </PlatformText>
          </Pressable>
        ) : (
          <View key={at} style={styles.cell} />
        );
      })}
    </View>
  );
});

const ROW_HEIGHT = 46;

const styles = StyleSheet.create({
  fill: {flex: 1},
  row: {flexDirection: 'row', height: ROW_HEIGHT, paddingHorizontal: 10},
  cell: {flex: 1, alignItems: 'center', justifyContent: 'center', borderRadius: 8},
  pressed: {backgroundColor: colors.grey},
  emoji: {fontSize: 28, lineHeight: 36, color: 'black'},
  nothing: {padding: 24, textAlign: 'center', fontSize: normalize(15), color: colors.zolvaGray},
});
