import {serverConfig} from '@/platform/serverConfig';
import type {Instant} from './dates';
import {objectsOf, withTexts} from './fromOthers';

/** A file of a chat or room, as the list of its files names it. */
export interface BoardFile {
  id: string;
  /** The message or post that carries it. */
  resourceId: string;
  boardId: string;
  fileName?: string;
  /** "image", "video", "audio" or "attachment". */
  fileType?: string;
  fileExtension?: string;
  /** A path on the app server. */
  thumbnailURL?: string;
  uploadedBy?: string;
  createdOn?: Instant;
  /** In bytes. */
  size?: number;
  duration?: string;
}

/** A page of the list. */
export interface BoardFilesPage {
  files?: BoardFile[];
  /** Only the value `true` says so. */
  moreAvailable?: unknown;
  nextPageToken?: string;
  /** The list begins anew with it. */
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

/** The files of a page of the list; nothing when it has no list. */
export const readBoardFiles = (files: unknown): BoardFile[] | undefined =>
  objectsOf<BoardFile>(files)
    ?.flatMap(file => withTexts<BoardFile>(file, TEXTS) ?? [])
    .filter(({id}) => id);

export const thumbnailAddress = ({thumbnailURL}: BoardFile) =>
  thumbnailURL ? serverConfig.appServer + thumbnailURL : '';
