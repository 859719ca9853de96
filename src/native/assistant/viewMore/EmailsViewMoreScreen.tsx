import {StyleSheet} from 'react-native';
import {fieldsOf, objectsOf} from '@/lib/fromOthers';
import {EmailResultRow} from '../templates/ResultRows';
import {BORDER} from '../templates/templateConstants';
import {RecordList} from './RecordList';
import type {PlainViewMoreProps} from './viewMoreProps';

/** All e-mails that the assistant has found. */
export const EmailsViewMoreScreen = ({route}: PlainViewMoreProps) => (
  <RecordList
    route={route}
    recordsOf={({emailsPayload}) => fieldsOf(objectsOf(fieldsOf(emailsPayload).elements)?.[0]).emails}
    renderRecord={(email, report) => <EmailResultRow email={email} onListItemClick={report} />}
    style={null}
    rowStyle={styles.row}
    gap={15}
  />
);

const styles = StyleSheet.create({
  row: {borderBottomWidth: BORDER.WIDTH, borderBottomColor: BORDER.COLOR},
});
