import {fieldsOf} from '@/lib/fromOthers';
import {AnnouncementRow} from '../templates/AnnouncementRow';
import {RecordList} from './RecordList';
import type {PlainViewMoreProps} from './viewMoreProps';

/** All announcements of an answer. */
export const AnnouncementsViewMoreScreen = ({route}: PlainViewMoreProps) => (
  <RecordList
    route={route}
    recordsOf={({announcementsPayload}) => fieldsOf(announcementsPayload).elements}
    renderRecord={(one, report) => <AnnouncementRow announcement={one} onPress={report} isInFullList />}
  />
);
