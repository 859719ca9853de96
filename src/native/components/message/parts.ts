import type {ComponentData, ComponentThumbnail} from '@/database';
import {componentData} from '@/database/models/sanitizers';
import {textOf} from '@/lib/fromOthers';

/** One component of a message or post, as stored or as sent by the server. */
export interface PartSource {
  componentId?: string;
  componentType?: string;
  componentBody?: string | null;
  componentFileId?: string;
  componentSize?: string;
  componentLength?: string;
  thumbnailURL?: string;
  componentData?: ComponentData | string | null;
  componentThumbnails?: ComponentThumbnail[] | string | null;
}

/** A component as plain values for the views. */
export interface Part extends PartSource {
  componentId: string;
  componentType: string;
  componentBody: string;
  /** The URL or local path of the thumbnail. */
  thumbnailURL: string;
  componentData?: ComponentData;
}

/**
 * Returns the value of a JSON column. A record has parsed it already, a plain database row has it as text.
 */
export function parsed<T>(value: T | string | null | undefined): T | undefined {
  if (typeof value !== 'string') return value ?? undefined;
  try {
    return JSON.parse(value) ?? undefined;
  } catch {
    return undefined;
  }
}

/** Returns the first thumbnail. A video can have a single object instead of a list. */
const thumbnailOf = ({componentThumbnails}: PartSource): ComponentThumbnail | undefined =>
  [parsed<ComponentThumbnail | ComponentThumbnail[]>(componentThumbnails)].flat()[0];

export function toPart(source: PartSource): Part {
  const thumbnail = thumbnailOf(source);
  return {
    componentId: textOf(source.componentId) ?? '',
    componentType: textOf(source.componentType) ?? '',
    componentBody: textOf(source.componentBody) ?? '',
    componentFileId: textOf(source.componentFileId),
    componentSize: textOf(source.componentSize),
    componentLength: textOf(source.componentLength),
    componentData: componentData(parsed(source.componentData)),
    thumbnailURL: textOf(source.thumbnailURL || thumbnail?.localFilePath || thumbnail?.url) ?? '',
  };
}

const MEDIA = new Set(['image', 'video', 'audio', 'attachment']);
export const isMedia = ({componentType}: {componentType?: string}) => MEDIA.has(componentType ?? '');
