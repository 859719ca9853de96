import {useState} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {BotTextView} from './BotMessageText';
import {frames} from './templateParts';
import {STYLE_CONSTANTS} from './templateConstants';

interface Column {
  header: string;
  /** The width that the longest word of the column needs. */
  minWidth: number;
}

const LETTER_WIDTH = STYLE_CONSTANTS.TEXT_SIZE * 0.62;
const CELL_PADDING = 8;
const MAX_WORD = 16;
/**
 * If the edge of the screen cuts a column, usually at least this much of it is visible, and at least this much
 * is hidden.
 */
const PEEK = 30;

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

function columnsOf(columns: unknown, rows: unknown[][]): Column[] {
  return listOf(columns).map((column, index) => {
    const header = textOf(listOf(column)[0]) ?? '';
    const words = [header, ...rows.map(row => textOf(row[index]) ?? '')].flatMap(text => text.split(/\s+/));
    const longest = Math.min(
      MAX_WORD,
      words.reduce((length, word) => Math.max(length, word.length), 0),
    );
    return {header, minWidth: Math.ceil(longest * LETTER_WIDTH) + 2 * CELL_PADDING};
  });
}

/** Returns the style that shares the width between the columns. A longer header gets more of it. */
const share = (column?: Column) =>
  column && {flexGrow: column.header.length, flexShrink: 1, flexBasis: 0, minWidth: column.minWidth};

/**
 * Returns the factor by which the columns are widened, so that the edge of the screen cuts one of them. This
 * shows the user that the table scrolls.
 */
function stretchOf(columns: Column[], width: number) {
  let [last, end] = [0, 0];
  for (const {minWidth} of columns) {
    [last, end] = [end, end + minWidth];
    if (end <= width) continue;
    const cut = last && width - last < PEEK ? last : end;
    return Math.max(1, (width + PEEK) / cut);
  }
  return 1;
}

/** A table that scrolls horizontally if it is wider than the screen. */
export function TableTemplateView({tablesPayload}: {tablesPayload?: Fields}) {
  const [width, setWidth] = useState(0);
  if (!tablesPayload) return null;
  const rows = objectsOf<Fields>(tablesPayload.elements)?.map(({Values}) => listOf(Values)) ?? [];
  const narrow = columnsOf(tablesPayload.columns, rows);
  const stretch = stretchOf(narrow, width);
  const columns = narrow.map(column => ({...column, minWidth: column.minWidth * stretch}));
  const needed = columns.reduce((sum, {minWidth}) => sum + minWidth, 0);
  return (
    <View style={styles.template}>
      <BotTextView text={tablesPayload.text} />
      <View style={frames.thin} onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width - 1)}>
        <ScrollView horizontal showsHorizontalScrollIndicator={needed > width}>
          <View style={{width: Math.max(width, needed)}}>
            <View style={[styles.row, styles.headers]}>
              {columns.map((column, index) => (
                <Text key={index} role="columnheader" style={[styles.cell, styles.header, share(column)]}>
                  {column.header}
                </Text>
              ))}
            </View>
            {rows.map((row, place) => (
              <View key={place} style={[styles.row, place > 0 && styles.ruled]}>
                {Array.from({length: Math.max(row.length, columns.length)}, (_, index) => (
                  <Text key={index} style={[styles.cell, share(columns[index])]}>
                    {textOf(row[index])}
                  </Text>
                ))}
              </View>
            ))}
          </View>
        </ScrollView>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  template: {gap: 8},
  row: {flexDirection: 'row', alignItems: 'center'},
  headers: {borderBottomWidth: 2, borderBottomColor: STYLE_CONSTANTS.COLOR},
  ruled: {borderTopWidth: STYLE_CONSTANTS.WIDTH, borderTopColor: '#20212433'},
  cell: {
    paddingHorizontal: CELL_PADDING,
    paddingVertical: 8,
    textAlign: 'center',
    fontWeight: '500',
    fontSize: STYLE_CONSTANTS.TEXT_SIZE,
    color: STYLE_CONSTANTS.TEXT_COLOR,
  },
  header: {fontWeight: 'bold'},
});
