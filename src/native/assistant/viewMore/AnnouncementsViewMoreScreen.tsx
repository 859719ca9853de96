import {fieldsOf} from '@/lib/fromOthers';
import {AnnouncementRow} from '../templates/AnnouncementRow';
import {RecordList, type RecordListProps} from './RecordList';

/** Every announcement of an answer. */
export const AnnouncementsViewMoreScreen = ({route}: RecordListProps) => (
  <RecordList
    route={route}
    recordsOf={({announcementsPayload}) => fieldsOf(announcementsPayload).elements}
    renderRecord={(one, report) => <AnnouncementRow announcement={one} onPress={report} isPlain />}
  />
);
