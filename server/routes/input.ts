import {badRequest, forbidden} from '../http/errors';
import type {Call} from '../http/router';
import {localUrl} from '../organisation/ids';
import type {Organisation} from '../organisation/organisation';
import type {Component, StoredFile} from '../organisation/types';

const OWN_KINDS = ['text', 'image', 'video', 'audio', 'attachment', 'timeline', 'email'];
const KINDS_OF_OTHER_APPS = ['html', 'filelink', 'contact', 'location'];
const KINDS = new Set<string>([...OWN_KINDS, ...KINDS_OF_OTHER_APPS]);

/** Checks that the value is a list of strings. Without a value it returns an empty list. */
export function texts(value: unknown, name: string): string[] {
  if (value === undefined || value === null) return [];
  if (!Array.isArray(value) || value.some(item => typeof item !== 'string')) {
    throw badRequest(`${name} must be a list of texts.`);
  }
  return value;
}

export function page(query: URLSearchParams, usual = 40): {offset: number; limit: number} {
  const number = (name: string, otherwise: number) => {
    const value = query.get(name);
    return value === null || value === '' || !Number.isFinite(Number(value))
      ? otherwise
      : Math.trunc(Number(value));
  };
  return {offset: number('offset', 0), limit: Math.min(20_000, Math.max(1, number('limit', usual)))};
}

export function mayReadFile(organisation: Organisation, userId: string, file: StoredFile): boolean {
  if (file.ownerId === userId) return true;
  return [...file.boardIds].some(id => {
    const board = organisation.boards.get(id);
    return board !== undefined && organisation.accessTo(board, userId) >= 20;
  });
}

/**
 * Checks the content of a new message or post and returns it. In URLs on this server the host is replaced by
 * a placeholder, because it can differ for each client.
 */
export function checkedContent(organisation: Organisation, {body, me, server}: Call) {
  const {components, linkPreviews, mentions, everyoneMentioned, clientId} = body;
  if (!Array.isArray(components) || components.length === 0)
    throw badRequest('A message needs some content.');
  for (const part of components as Component[]) {
    if (!KINDS.has(part?.componentType)) throw badRequest('This kind of content is unknown.');
    if (part.componentType === 'text' && typeof part.componentBody !== 'string')
      throw badRequest('The text is missing.');
    if (['image', 'video', 'audio', 'attachment'].includes(part.componentType)) {
      const file = organisation.files.get(part.componentFileId ?? '');
      if (!file) throw badRequest('A file of this message was not uploaded.');
      if (!mayReadFile(organisation, me.id, file)) throw forbidden();
    }
  }
  const withPlaceholders = <T>(value: T): T =>
    JSON.parse(JSON.stringify(value).replaceAll(server, localUrl('')));
  return {
    clientId: typeof clientId === 'string' && clientId ? clientId : undefined,
    components: withPlaceholders(components as Component[]),
    linkPreviews: withPlaceholders(Array.isArray(linkPreviews) ? linkPreviews : []),
    mentions: texts(mentions, 'mentions'),
    everyoneMentioned: everyoneMentioned === true,
  };
}
