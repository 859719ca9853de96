import type {Fields} from '@/lib/fromOthers';
import {BotMessageText} from './BotMessageText';
import type {TemplateProps} from './templateProps';

/** A question for a date; the answer is chosen in a sheet of the chat. */
export const DateTemplateView = ({datePayload}: TemplateProps & {datePayload?: Fields}) =>
  datePayload ? <BotMessageText text={datePayload.text} /> : null;
