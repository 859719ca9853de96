import {objectsOf, type Fields} from '@/lib/fromOthers';
import {AnnouncementRow} from './AnnouncementRow';
import {Excerpt} from './Excerpt';
import type {TemplateProps} from './templateProps';

interface Props extends TemplateProps {
  announcementPayload?: Fields;
}

/** The first announcements of an answer, with a link to the others. */
export const AnnouncementCarouselTemplateView = ({
  announcementPayload,
  template_type,
  onListItemClick,
  onViewMoreClick,
}: Props) => (
  <Excerpt
    records={objectsOf<Fields>(announcementPayload?.elements)}
    limit={3}
    renderRecord={one => (
      <AnnouncementRow announcement={one} onPress={() => onListItemClick?.(template_type, one)} />
    )}
    onMore={() => onViewMoreClick?.(template_type, announcementPayload)}
    style={{borderRadius: 8}}
  />
);
