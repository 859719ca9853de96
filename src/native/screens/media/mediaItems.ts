import {isMedia, toPart, type PartSource} from '@/components/message/parts';
import {kindOf} from '@/outbox/fileKinds';
import {thumbnailAddress, type BoardFile} from '@/lib/boardFiles';

/** One file that the gallery shows. */
export interface MediaViewItem {
  /** The server's id of the file; a part that isn't uploaded yet has none. */
  componentFileId?: string;
  /** The message or post that holds the file. */
  messageId: string;
  componentId: string;
  componentType: string;
  filename?: string;
  thumbnailURL: string;
  /** The length of an audio as a text, where the server tells it. */
  componentLength?: string;
}

export interface GalleryParams {
  components?: readonly (PartSource | BoardFile)[];
  messageId?: string;
  postId?: string;
  titleName?: string;
  selectedComponentID?: string;
  /** The components are files from a board's list. */
  viewFiles?: boolean;
}

const kindFor = (componentType = '', filename = '') => componentType.trim() || kindOf(filename);

const listedItem = (file: BoardFile): MediaViewItem => ({
  componentFileId: file.id,
  componentId: file.id,
  messageId: file.resourceId,
  componentType: kindFor(file.fileType, file.fileName),
  filename: file.fileName,
  thumbnailURL: thumbnailAddress(file),
  componentLength: file.duration,
});

function messageItem(source: PartSource, messageId: string): MediaViewItem {
  const part = toPart(source);
  return {
    componentFileId: part.componentFileId,
    componentId: part.componentId,
    messageId,
    componentType: part.componentType,
    filename: part.componentData?.filename,
    thumbnailURL: part.thumbnailURL,
  };
}

export const galleryItems = ({components = [], messageId, postId, viewFiles}: GalleryParams) =>
  viewFiles
    ? (components as BoardFile[]).map(listedItem)
    : (components as PartSource[]).filter(isMedia).map(part => messageItem(part, messageId ?? postId ?? ''));

export const isGif = ({filename = ''}: MediaViewItem) => filename.endsWith('.gif');
