import {useRef, type ReactNode} from 'react';
import {FlatList, StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {Boundary, CantBeShown} from '@/components/Boundary';
import {objectsOf, type Fields} from '@/lib/fromOthers';
import {STYLE_CONSTANTS} from '../templates/templateConstants';
import type {PlainViewMoreProps, ViewMoreParams} from './viewMoreProps';

interface Props extends PlainViewMoreProps {
  /** Returns the records from the route parameters, which come from the chat. */
  recordsOf: (params: ViewMoreParams) => unknown;
  /** Renders a record. `report` has to be called when the user taps it. */
  renderRecord: (record: Fields, report: () => void) => ReactNode;
  style?: StyleProp<ViewStyle>;
  rowStyle?: StyleProp<ViewStyle>;
  /** The space between the rows. */
  gap?: number;
}

/** The full list of an answer. In the chat, most answers only show their first records. */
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
  // The list is only as tall as its rows, so that its border ends below the last row.
  list: {flexGrow: 0},
  box: {margin: 10, borderWidth: STYLE_CONSTANTS.WIDTH, borderColor: STYLE_CONSTANTS.COLOR},
  row: {borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: STYLE_CONSTANTS.COLOR},
});
