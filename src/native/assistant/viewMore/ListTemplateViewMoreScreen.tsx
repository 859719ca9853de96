import {fieldsOf} from '@/lib/fromOthers';
import {ListItem} from '../templates/ListTemplateView';
import {RecordList} from './RecordList';
import type {PlainViewMoreProps} from './viewMoreProps';

/** All items of a list that the chat only shows in part. */
export const ListTemplateViewMoreScreen = ({route}: PlainViewMoreProps) => (
  <RecordList
    route={route}
    recordsOf={({listPayload}) => fieldsOf(listPayload).elements}
    renderRecord={(item, report) => <ListItem item={item} onLink={report} isPictureOptional />}
    rowStyle={{borderBottomWidth: 0}}
  />
);
