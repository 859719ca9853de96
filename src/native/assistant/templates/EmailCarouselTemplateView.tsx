import {fieldsOf, objectsOf, type Fields} from '@/lib/fromOthers';
import {Excerpt} from './Excerpt';
import {EmailResultRow} from './ResultRows';
import type {TemplateProps} from './templateProps';

/** The first e-mails that the assistant has found. */
export const EmailCarouselTemplateView = ({
  emailsPayload,
  ...props
}: TemplateProps & {emailsPayload?: Fields}) => (
  <Excerpt
    records={objectsOf<Fields>(fieldsOf(objectsOf(emailsPayload?.elements)?.[0]).emails)}
    limit={3}
    renderRecord={email => <EmailResultRow {...props} email={email} />}
    onMore={() => props.onViewMoreClick?.(props.template_type, emailsPayload)}
  />
);
