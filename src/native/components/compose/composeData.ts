import {textPatterns, WEB_LINK} from '@/lib/textPatterns';
import type {Composition, Edit} from '@/outbox/edit';
import {fileDetails} from '@/platform/files';
import type {UnfurlData} from '../message/unfurl';
import {mentionsAfterEdit, mentionsIn, type Mentionable} from './mentions';

/**
 * What the bar hands to its host: a text, a text with a link's preview, or a voice clip; with `edit`, in place of
 * what that names. A host that can't store it gives it back to the bar.
 */
export interface ComposedData extends Composition {
  type: 'text' | 'link' | 'audio';
  unfurlData?: UnfurlData;
  title?: string;
  description?: string;
  source?: string;
  url?: string;
  site?: string;
  previewType?: string;
  image?: string;
  video?: string | null;
}

/** A whole address goes before what merely looks like one. Without the sign that ends the sentence. */
export const firstLink = (text: string): string | undefined =>
  WEB_LINK.exec(text)?.[0] ?? textPatterns.url_regex.exec(text)?.[0].replace(/[.:?]+$/, '');

/** `unfurlData` is the preview of the text's first link, when there is one. */
export function composedText(
  text: string,
  people?: readonly Mentionable[],
  unfurlData?: UnfurlData,
  edit?: Edit,
): ComposedData {
  const mentioned = edit ? mentionsAfterEdit(edit, text, people) : mentionsIn(text, people);
  if (!unfurlData) return {type: 'text', text: text.trim(), ...mentioned};
  const {title, description, url, type, image, videos} = unfurlData;
  return {
    type: 'link',
    unfurlData,
    text,
    title,
    description,
    source: url,
    url,
    site: url,
    previewType: type,
    image,
    video: videos?.[0] ?? null,
    ...mentioned,
  };
}

/** Rejects when the clip's file can't be read. */
export async function composedClip(clipPath: string, duration: string): Promise<ComposedData> {
  const {name, size, path, uri} = await fileDetails(clipPath);
  return {type: 'audio', name, size, path, fileCopyUri: uri || path, uri: uri || path, duration};
}
