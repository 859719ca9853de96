import {objectsOf, withTexts} from '@/lib/fromOthers';
import type {ComponentData, LinkPreview, Logo, ReplyReference} from '../types';

const PERSON = ['userId', 'firstName', 'lastName', 'emailId'];
const RESOURCE = [...PERSON, 'threadSubject', 'boardSubject', 'topicName'];

/**
 * Corrects or removes invalid values in the `componentData` of a part of a message, because other people's
 * apps can send anything.
 */
export function componentData(value: unknown): ComponentData | undefined {
  const data = withTexts<ComponentData>(value, ['filename', 'eventType', 'from', 'subject', 'body']);
  if (!data) return undefined;
  if ('eventInitiator' in data) data.eventInitiator = withTexts(data.eventInitiator, PERSON as never[]);
  if ('resources' in data) {
    data.resources = objectsOf(data.resources)?.map(one => withTexts(one, RESOURCE as never[]));
  }
  return data;
}

export const linkPreviews = (value: unknown): LinkPreview[] | undefined =>
  objectsOf<LinkPreview>(value)?.map(
    one =>
      withTexts<LinkPreview>(one, ['title', 'description', 'source', 'url', 'type', 'site', 'image']) ?? {},
  );

export const replyReference = (value: unknown): ReplyReference | undefined =>
  withTexts<ReplyReference>(value, ['type', 'messageId', 'boardId']);

/** Corrects or removes invalid values in the logo of a board or workspace. */
export function boardLogo(value: unknown): Logo | undefined {
  const logo = withTexts<Logo>(value, ['type', 'color']);
  const val = withTexts<NonNullable<Logo['val']>>(logo?.val, ['category', 'unicode']);
  if (val && 'thumbnails' in val) {
    val.thumbnails = objectsOf(val.thumbnails)?.map(one => withTexts(one, ['size', 'url'] as never[]) ?? {});
  }
  return logo && {...logo, ...('val' in logo && {val})};
}
