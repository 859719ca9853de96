import {fieldsOf} from '@/lib/fromOthers';
import {ListItem} from '../templates/ListTemplateView';
import {RecordList} from './RecordList';
import type {PlainViewMoreProps} from './viewMoreProps';

export const ListTemplateViewMoreScreen = ({route}: PlainViewMoreProps) => (
  <RecordList
    route={route}
    recordsOf={({listPayload}) => fieldsOf(listPayload).elements}
    renderRecord={(item, report) => <ListItem item={item} onLink={report} isPictureOptional />}
    rowStyle={{borderBottomWidth: 0}}
  />
);
