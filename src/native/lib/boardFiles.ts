import {serverConfig} from '@/platform/serverConfig';
import type {Instant} from './dates';
import {objectsOf, withTexts} from './fromOthers';

/** A file of a chat or room, in the format of the server's file list. */
export interface BoardFile {
  id: string;
  /** The id of the message or post that contains the file. */
  resourceId: string;
  boardId: string;
  fileName?: string;
  /** "image", "video", "audio" or "attachment". */
  fileType?: string;
  fileExtension?: string;
  /** The path of the thumbnail on the app server. */
  thumbnailURL?: string;
  uploadedBy?: string;
  createdOn?: Instant;
  /** The size in bytes. */
  size?: number;
  duration?: string;
}

/** A page of the file list. */
export interface BoardFilesPage {
  files?: BoardFile[];
  /** Only `true` means that there is another page. Servers also send other values. */
  moreAvailable?: unknown;
  nextPageToken?: string;
  /** Whether this page replaces the files that were loaded before. Otherwise it is added to them. */
  reset: boolean;
}

const TEXTS = [
  'id',
  'resourceId',
  'boardId',
  'fileName',
  'fileType',
  'fileExtension',
  'thumbnailURL',
  'uploadedBy',
  'duration',
] as const;

/**
 * Returns the files of a response, without invalid ones. Returns undefined if the response contains no list.
 */
export const readBoardFiles = (files: unknown): BoardFile[] | undefined =>
  objectsOf<BoardFile>(files)
    ?.flatMap(file => withTexts<BoardFile>(file, TEXTS) ?? [])
    .filter(({id}) => id);

export const thumbnailAddress = ({thumbnailURL}: BoardFile) =>
  thumbnailURL ? serverConfig.appServer + thumbnailURL : '';
