import {objectsOf, type Fields} from '@/lib/fromOthers';
import {Excerpt} from './Excerpt';
import {FileResultRow} from './ResultRows';
import type {TemplateProps} from './templateProps';

/** The first files that the assistant has found. */
export const FilesCarouselTemplateView = ({
  filesPayload,
  ...props
}: TemplateProps & {filesPayload?: Fields}) => (
  <Excerpt
    records={objectsOf<Fields>(filesPayload?.elements)}
    limit={3}
    renderRecord={file => <FileResultRow {...props} file={file} />}
    onMore={() => props.onViewMoreClick?.(props.template_type, filesPayload)}
  />
);
