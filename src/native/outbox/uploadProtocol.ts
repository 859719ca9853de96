import {fileDetails, readBase64} from '@/platform/files';
import {pictureThumbnail, videoThumbnail} from '@/platform/thumbnails';
import {extensionOf} from '@/lib/fileNames';
import {ChunkSize} from './fileKinds';
import {MultipartFormData} from './MultipartFormData';

/** What the server answers when it has put a file together. */
export interface UploadedFile {
  fileId: string;
  hash?: string;
  thumbnailURL?: string;
}

export interface UploadToken {
  fileToken?: string;
  expiresOn?: number | string;
}

/** A piece of a file. Its place and size are those of its base64 text. */
export interface Piece {
  chunkNumber: number;
  chunkOffset: number;
  chunkSize: number;
}

const PIECE = ChunkSize.large;
/** For a piece over a poor connection, beside others, or for a server that puts a long film together. */
export const TRANSFER_TIMEOUT_MS = 10 * 60_000;
const THUMBNAIL = {width: 320, height: 240};
const VIDEO_FRAME_MS = 10000;
const base64Length = (bytes: number) => 4 * Math.ceil(bytes / 3);

/** How a file is cut up; an empty one is an empty piece. Only its size is looked at: pieces are read one by one when they are due. */
export async function piecesOf(path: string, knownSize = 0): Promise<Piece[]> {
  const size = (await fileDetails(path)).size || knownSize; // some providers on Android tell no size
  return Array.from({length: Math.ceil(size / PIECE) || 1}, (_, chunkNumber) => ({
    chunkNumber,
    chunkOffset: chunkNumber * base64Length(PIECE),
    chunkSize: base64Length(Math.min(PIECE, size - chunkNumber * PIECE)),
  }));
}

export async function readPiece(path: string, {chunkNumber, chunkSize}: Piece): Promise<string> {
  const data = await readBase64(path, chunkNumber * PIECE, PIECE);
  if (!data && chunkSize) throw new Error('The file has become shorter.');
  return data;
}

/** A small JPEG picture as base64 text; nothing when none can be made. */
export async function thumbnailOf(kind: string, uri: string): Promise<string | undefined> {
  try {
    if (kind !== 'image' && kind !== 'video') return undefined;
    const made = await (kind === 'image'
      ? pictureThumbnail(uri, THUMBNAIL)
      : videoThumbnail(uri, THUMBNAIL, VIDEO_FRAME_MS));
    return await readBase64(made.path);
  } catch {
    return undefined;
  }
}

export const filePath = (userId: string, rest: string) => `/api/1.1/users/${userId}/file/${rest}`;

export const chunkBody = (chunkNumber: number, fileToken: string, data: string, fileName: string) =>
  new MultipartFormData()
    .append('chunkNo', chunkNumber)
    .append('messageToken', fileToken)
    .append('chunk', {data, fileName});

export function mergeBody(upload: {
  totalChunks: number;
  fileToken: string;
  fileName: string;
  fileContext: string;
  thumbnail?: string;
}) {
  const {totalChunks, fileToken, fileName, fileContext, thumbnail} = upload;
  const body = new MultipartFormData()
    .append('totalChunks', totalChunks)
    .append('messageToken', fileToken)
    .append('fileExtension', extensionOf(fileName))
    .append('filename', fileName)
    .append('fileContext', fileContext);
  if (!thumbnail) return body.append('thumbnailUpload', false);
  return body
    .append('thumbnail', {data: thumbnail, fileName: fileName.split('.')[0]})
    .append('thumbnailExtension', 'png')
    .append('thumbnailUpload', true);
}
