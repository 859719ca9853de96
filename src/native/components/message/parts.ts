import type {ComponentData, ComponentThumbnail} from '@/database';
import {componentData} from '@/database/models/fromOthers';
import {textOf} from '@/lib/fromOthers';

/** One part of a message or post, stored or as the server sends it. */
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

/** The values that the views draw, none of them a stored record. A part made from a part says the same. */
export interface Part extends PartSource {
  componentId: string;
  componentType: string;
  componentBody: string;
  /** Where its picture is: an address, or a file of this phone. */
  thumbnailURL: string;
  componentData?: ComponentData;
}

/** JSON columns come parsed from a record, and as text from a plain row. */
export function parsed<T>(value: T | string | null | undefined): T | undefined {
  if (typeof value !== 'string') return value ?? undefined;
  try {
    return JSON.parse(value) ?? undefined;
  } catch {
    return undefined;
  }
}

/** The server gives a list; the one of a video may come by itself. */
export const thumbnailOf = ({componentThumbnails}: PartSource): ComponentThumbnail | undefined =>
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
