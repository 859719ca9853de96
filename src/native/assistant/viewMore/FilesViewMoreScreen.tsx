import {StyleSheet} from 'react-native';
import {fieldsOf} from '@/lib/fromOthers';
import {FileResultRow} from '../templates/ResultRows';
import {BORDER} from '../templates/templateConstants';
import {RecordList} from './RecordList';
import type {PlainViewMoreProps} from './viewMoreProps';

/** All files that the assistant has found. */
export const FilesViewMoreScreen = ({route}: PlainViewMoreProps) => (
  <RecordList
    route={route}
    recordsOf={({filesPayload}) => fieldsOf(filesPayload).elements}
    renderRecord={(file, report) => <FileResultRow file={file} onListItemClick={report} />}
    style={styles.box}
    rowStyle={styles.row}
  />
);

const styles = StyleSheet.create({
  box: {margin: 10, borderWidth: 0.6, borderColor: BORDER.COLOR, borderRadius: 8},
  row: {padding: 5, borderBottomColor: 'rgba(72, 82, 96, 0.3)'},
});
