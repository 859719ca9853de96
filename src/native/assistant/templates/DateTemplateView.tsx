import type {Fields} from '@/lib/fromOthers';
import {BotMessageText} from './BotMessageText';
import {isViewDisable, type TemplateProps} from './templateProps';
import {Touch} from './Touch';

/** A question for a date. The chat opens a date picker for it, and a tap on the question opens it again. */
export function DateTemplateView({datePayload, ...props}: TemplateProps & {datePayload?: Fields}) {
  if (!datePayload) return null;
  const open = () => props.onListItemClick?.(props.template_type, datePayload);
  return (
    <Touch onPress={isViewDisable(props) ? undefined : open}>
      <BotMessageText text={datePayload.text} />
    </Touch>
  );
}
