import type {Messages, Posts} from '@/database';
import type {ComposeData, MediaListItem} from '@/database/operations';
import {writtenText} from '@/lib/writtenText';

/** A stored message, post or comment while it is being edited. */
export interface Edit {
  /** Its local record. */
  id: string;
  text: string;
  /** The files that it keeps, and those added to it. */
  media: MediaListItem[];
}

/** What is handed over to be sent: something new, or an older item in its new form. */
export interface Composition extends ComposeData {
  edit?: Edit;
}

export async function readEdit({id, components}: Messages | Posts): Promise<Edit> {
  const parts = await components.fetch();
  return {
    id,
    text: writtenText(parts),
    media: parts
      .filter(({componentType}) => componentType !== 'text')
      .map(({componentId, componentType, thumbnailURL}) => ({
        componentId,
        type: componentType,
        uri: thumbnailURL,
      })),
  };
}
