import {fieldsOf, type Fields} from '@/lib/fromOthers';
import {TemplateType} from './templates/templateConstants';

/** An entry of the assistant's chat, as the bot's server or the user's own sending left it. */
export type ChatItem = Fields;

/** Only the first part of a message counts. */
const firstPart = (item: unknown): Fields => {
  const {message} = fieldsOf(item);
  return fieldsOf(Array.isArray(message) ? message[0] : undefined);
};

/** What a message hands over, whatever its kind. */
export const answerPayload = (item: unknown): unknown => fieldsOf(firstPart(item).component).payload;

/** What an answer says, and the record of its template, if it is one. */
export function answerParts(item: unknown): {answer: Fields; record: Fields; isTemplate: boolean} {
  const {type, payload} = fieldsOf(firstPart(item).component);
  const answer = fieldsOf(payload);
  return {answer, record: fieldsOf(answer.payload), isTemplate: type === 'template' && !!payload};
}

/** The words of the user; some kinds of messages have them only beside what they hand over. */
export function userText(item: unknown): string {
  const {component, cInfo} = firstPart(item);
  const {payload} = fieldsOf(component);
  const {text, payload: inner} = fieldsOf(payload);
  const texts = [text, fieldsOf(inner).text, payload, fieldsOf(cInfo).body];
  return texts.find((one): one is string => typeof one === 'string' && one !== '') ?? '';
}

/** Empties the chat when the next message comes, and shows nothing itself. */
export function isHidenDialog(item: unknown): boolean {
  const {record, isTemplate} = answerParts(item);
  return isTemplate && record.template_type === TemplateType.HIDDEN_DIALOG;
}

export const isEndOfTask = (item: unknown) => answerParts(item).answer.endOfTask === true;

/** Whether nothing newer has taken over from an answer, so that its choices still count. */
export const checkIsLastMessage = (newer?: ChatItem | null) =>
  !newer || !Object.keys(newer).length || isHidenDialog(newer) || isEndOfTask(newer);
