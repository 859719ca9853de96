import {getUserId} from '@/lib/currentUser';
import {extensionOf} from '@/lib/fileNames';
import {mediaStorage} from '@/lib/mediaStorage';
import {retryInForeground} from '@/lib/retryInForeground';
import {
  cachesFolder,
  cameraFolder,
  documentsFolder,
  downloadFile,
  exists,
  makeFolder,
  outgoingFolder,
  readBase64,
  removeFolder,
  safeFileName,
  sharedFolder,
} from '@/platform/files';
import {isIOS} from '@/platform/flags';
import {HttpMethod, invokeAPICall} from '@/store/api';

const folderName = (userId = getUserId()) => `${safeFileName(userId || 'ZolvaV2')}/`;

/** The folder for the files that a user has saved. */
const userMediaFolder = (userId = getUserId()) =>
  isIOS ? `${documentsFolder}/${folderName(userId)}` : mediaStorage.containerPath(userId);

/** The folder for files that the user only views. On iOS the system may delete them. */
const previewFolder = () => (isIOS ? `${cachesFolder}/${folderName()}` : userMediaFolder());

/** Cache folders in which libraries leave copies and thumbnails of picked files. */
const leftovers = ['DocumentPicker', 'ImageManipulator', 'VideoThumbnails'];

/** Deletes all downloaded, recorded and picked files of a user. */
export async function removeUserFiles(userId = getUserId()): Promise<void> {
  const container = mediaStorage.containerPath(userId);
  const folders = new Set([
    container,
    ...leftovers.map(name => `${cachesFolder}/${name}`),
    userMediaFolder(userId),
    `${cachesFolder}/${folderName(userId)}`,
    outgoingFolder,
    cameraFolder, // otherwise the next user would be offered these photos
    sharedFolder,
  ]);
  await Promise.all([...folders].map(removeFolder));
}

/** Makes a text safe for use in a path. Ids and file extensions come from the server and from other users. */
const harmless = (text: string) => text.replace(/[^\p{L}\p{N}_-]/gu, '_');

export const mediaFileName = (fileId: string, filename: string) =>
  `${harmless(fileId)}.${harmless(extensionOf(filename))}`;

/** Requests a signed URL for a file. The URL works without an access token. */
async function signedMedia(messageId: string, fileId: string) {
  const [message, file] = [messageId, fileId].map(encodeURIComponent);
  const answer = await invokeAPICall<{mediaUrl?: string; filename?: string; errors?: unknown}>({
    url: `api/1.1/zv/users/:userId/${message}/${file}/signedMediaURL`,
    method: HttpMethod.GET,
  });
  const {mediaUrl, filename, errors} = answer?.data ?? {};
  if (errors || !mediaUrl) throw new Error('The server gives no address for this file.');
  return {mediaUrl, filename} as {mediaUrl: string; filename?: string};
}

export interface SentFile {
  /** The id of the message or post that has the file. */
  messageId: string;
  fileId: string;
  filename: string;
}

const placeOf = (folder: string, {fileId, filename}: SentFile) => folder + mediaFileName(fileId, filename);

/**
 * The extensions of formats whose files never begin with "<". If a file does, it is a web page. Old Office
 * formats are missing, because some of their files really contain a web page.
 */
const BINARY =
  /^(png|jpe?g|gif|bmp|heic|webp|m4a|amr|aac|wav|mp3|mp4|m4v|mov|3gp|avi|pdf|docx|xlsx|pptx|zip|rar|7z)$/;

/**
 * Whether the file is stored. False if a web page is stored in its place, because the sign-in page of a hotel's
 * Wi-Fi was downloaded instead. The next download overwrites that page.
 */
async function isStored(path: string): Promise<boolean> {
  if (!(await exists(path))) return false;
  return !BINARY.test(extensionOf(path)) || !/^(\xEF\xBB\xBF)?\s*</.test(atob(await readBase64(path, 0, 30)));
}

interface Options {
  /** Whether to save the file permanently instead of only viewing it. */
  toKeep?: boolean;
  report?: (share: number) => void;
  signal?: AbortSignal;
}

/**
 * Downloads a file unless it is already stored, and returns its path. Undefined if the download was
 * cancelled. If the user leaves the app and the connection is cut, the download starts again on return.
 */
export async function fetchFile(file: SentFile, options: Options = {}): Promise<string | undefined> {
  const folder = options.toKeep ? userMediaFolder() : previewFolder();
  const stored = placeOf(folder, file);
  if (await isStored(stored)) return stored;
  return retryInForeground(download)(folder, file, options);
}

async function download(folder: string, file: SentFile, {report, signal}: Options) {
  const {messageId, fileId, filename} = file;
  // Don't use a saga with `takeLatest` here. If the user swipes quickly through a gallery, each request would
  // cancel the one before.
  const {mediaUrl, filename: serverName} = await signedMedia(messageId, fileId);
  await makeFolder(folder);
  const path = placeOf(folder, {...file, filename: serverName || filename});
  if (await isStored(path)) return path;
  if (signal?.aborted) return undefined;
  const {done, cancel} = downloadFile(mediaUrl, path, report);
  signal?.addEventListener('abort', cancel);
  try {
    if (!(await done)) return undefined;
    if (!(await isStored(path))) throw new Error('The file server was not reached.');
    return path;
  } finally {
    signal?.removeEventListener('abort', cancel);
  }
}
