import {isMedia, toPart, type PartSource} from '@/components/message/parts';
import {kindOf} from '@/outbox/fileKinds';
import {thumbnailAddress, type BoardFile} from '@/lib/boardFiles';

export interface MediaViewItem {
  /** The server's id of the file. Undefined until the file is uploaded. */
  componentFileId?: string;
  /** The id of the message or post that contains the file. */
  messageId: string;
  componentId: string;
  componentType: string;
  filename?: string;
  thumbnailURL: string;
  /** The duration of an audio file as text, if the server sent it. */
  componentLength?: string;
}

export interface GalleryParams {
  components?: readonly (PartSource | BoardFile)[];
  messageId?: string;
  postId?: string;
  titleName?: string;
  selectedComponentID?: string;
  /** Whether `components` are the files of a board's file list. */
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

export const mediaItems = ({components = [], messageId, postId, viewFiles}: GalleryParams) =>
  viewFiles
    ? (components as BoardFile[]).map(listedItem)
    : (components as PartSource[]).filter(isMedia).map(part => messageItem(part, messageId ?? postId ?? ''));

export const isGif = ({filename = ''}: MediaViewItem) => filename.endsWith('.gif');
