import {useRef, type ReactNode} from 'react';
import {FlatList, StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {Boundary, CantBeShown} from '@/components/Boundary';
import {objectsOf, type Fields} from '@/lib/fromOthers';
import {STYLE_CONSTANTS} from '../templates/templateConstants';
import type {PlainViewMoreProps, ViewMoreParams} from './viewMoreProps';

interface Props extends PlainViewMoreProps {
  /** Finds the list in what the chat has handed over. */
  recordsOf: (params: ViewMoreParams) => unknown;
  /** A tap is reported with the kind of answer that the list belongs to; the screen stays open. */
  renderRecord: (record: Fields, report: () => void) => ReactNode;
  style?: StyleProp<ViewStyle>;
  rowStyle?: StyleProp<ViewStyle>;
  /** Between the rows. */
  gap?: number;
}

/** All records of an answer that shows only its first ones in the chat. */
export function RecordList({route, recordsOf, renderRecord, style = styles.box, rowStyle, gap}: Props) {
  const params = useRef(route.params ?? {}).current;
  return (
    <SafeAreaView edges={['left', 'right', 'bottom']} style={styles.screen}>
      <FlatList
        data={objectsOf<Fields>(recordsOf(params))}
        keyExtractor={(_, index) => String(index)}
        style={[styles.list, style]}
        contentContainerStyle={{gap}}
        renderItem={({item}) => (
          <View style={[styles.row, rowStyle]}>
            <Boundary instead={<CantBeShown what="result" />}>
              {renderRecord(item, () => params.onListItemClick?.(params.template_type, item))}
            </Boundary>
          </View>
        )}
      />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  // No higher than its rows, so that a frame ends with them.
  list: {flexGrow: 0},
  box: {margin: 10, borderWidth: STYLE_CONSTANTS.WIDTH, borderColor: STYLE_CONSTANTS.COLOR},
  row: {borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: STYLE_CONSTANTS.COLOR},
});
