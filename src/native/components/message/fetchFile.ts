import {getUserId} from '@/lib/currentUser';
import {extensionOf} from '@/lib/fileNames';
import {mediaStorage} from '@/lib/mediaStorage';
import {
  cachesFolder,
  cameraFolder,
  documentsFolder,
  downloadFile,
  exists,
  makeFolder,
  outgoingFolder,
  removeFolder,
  safeFileName,
} from '@/platform/files';
import {isIOS} from '@/platform/flags';
import {HttpMethod, invokeAPICall} from '@/store/api';

const folderName = (userId = getUserId()) => `${safeFileName(userId || 'ZolvaV2')}/`;

/** Where a user's downloaded media are kept. */
const userMediaFolder = (userId = getUserId()) =>
  isIOS ? `${documentsFolder}/${folderName(userId)}` : mediaStorage.containerPath(userId);

/** Files that are only looked at may be cleared away by the system on iOS. */
const previewFolder = () => (isIOS ? `${cachesFolder}/${folderName()}` : userMediaFolder());

/** Here the libraries leave copies of what was picked, and small pictures of it. */
const leftovers = ['DocumentPicker', 'ImageManipulator', 'VideoThumbnails'];

/** Removes every file that was fetched, recorded or picked for a user: the signed-in one, unless another is named. */
export async function removeUserFiles(userId = getUserId()): Promise<void> {
  const container = mediaStorage.containerPath(userId);
  const folders = new Set([
    container,
    ...leftovers.map(name => `${cachesFolder}/${name}`),
    userMediaFolder(userId),
    `${cachesFolder}/${folderName(userId)}`,
    outgoingFolder,
    cameraFolder, // what is left there would be offered to the next user
  ]);
  await Promise.all([...folders].map(removeFolder));
}

/** Ids and extensions come from the server and from other users: only harmless characters of them become a path. */
const harmless = (text: string) => text.replace(/[^\p{L}\p{N}_-]/gu, '_');

export const mediaFileName = (fileId: string, filename: string) =>
  `${harmless(fileId)}.${harmless(extensionOf(filename))}`;

/** An address under which a file of a message or post can be fetched by anyone who has it. */
async function signedMedia(messageId: string, fileId: string) {
  const [message, file] = [messageId, fileId].map(encodeURIComponent);
  const answer = await invokeAPICall({
    url: `api/1.1/zv/users/:userId/${message}/${file}/signedMediaURL`,
    method: HttpMethod.GET,
  });
  const {mediaUrl, filename, errors} = answer?.data ?? {};
  if (errors || !mediaUrl) throw new Error('The server gives no address for this file.');
  return {mediaUrl, filename} as {mediaUrl: string; filename?: string};
}

export interface SentFile {
  /** The message or post that holds the file. */
  messageId: string;
  fileId: string;
  filename: string;
}

const placeOf = (folder: string, {fileId, filename}: SentFile) => folder + mediaFileName(fileId, filename);

interface Options {
  /** Whether the user keeps the file, and doesn't just look at it. */
  toKeep?: boolean;
  report?: (share: number) => void;
  signal?: AbortSignal;
}

/** Gets a file onto the phone, unless it is there, and tells its path; nothing when that was called off. */
export async function fetchFile(
  file: SentFile,
  {toKeep, report, signal}: Options = {},
): Promise<string | undefined> {
  const {messageId, fileId, filename} = file;
  const folder = toKeep ? userMediaFolder() : previewFolder();
  const stored = placeOf(folder, file);
  if (await exists(stored)) return stored;

  // Each file has a request of its own: turning the pages of a gallery quickly must not cost one its answer.
  const {mediaUrl, filename: serverName} = await signedMedia(messageId, fileId);
  await makeFolder(folder);
  const path = placeOf(folder, {...file, filename: serverName || filename});
  if (await exists(path)) return path;
  if (signal?.aborted) return undefined;
  const {done, cancel} = downloadFile(mediaUrl, path, report);
  signal?.addEventListener('abort', cancel);
  try {
    return (await done) ? path : undefined;
  } finally {
    signal?.removeEventListener('abort', cancel);
  }
}
