import {fieldsOf} from '@/lib/fromOthers';
import {ListItem} from '../templates/ListTemplateView';
import {RecordList, type RecordListProps} from './RecordList';

/** Every item of a list. */
export const ListTemplateViewMoreScreen = ({route}: RecordListProps) => (
  <RecordList
    route={route}
    recordsOf={({listPayload}) => fieldsOf(listPayload).elements}
    renderRecord={(item, report) => <ListItem item={item} onLink={report} isPictureOptional />}
    rowStyle={{borderBottomWidth: 0}}
  />
);
