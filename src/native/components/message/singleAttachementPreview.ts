import {accountStore} from '@/database';
import {mediaStorage} from '@/lib/mediaStorage';
import {allowsStorage} from '@/lib/storageAccess';
import {
  cachesFolder,
  documentsFolder,
  downloadFile,
  exists,
  makeFolder,
  openFile,
  removeFolder,
  safeFileName,
} from '@/platform/files';
import {isIOS} from '@/platform/flags';
import {invokeAPICall} from '@/store/api';
import {HttpMethod} from '@/lib/actionTypes';
import {fileExtension, isMedia, toPart, type PartSource} from './parts';

const folderName = () => `${safeFileName(accountStore.getUserId() || 'ZolvaV2')}/`;

/** Where the signed-in user's downloaded media are kept. */
export const userMediaFolder = () =>
  isIOS ? `${documentsFolder}/${folderName()}` : mediaStorage.containerPath(accountStore.getUserId());

/** Attachments that are only looked at may be cleared away by the system on iOS. */
const previewFolder = () => (isIOS ? `${cachesFolder}/${folderName()}` : userMediaFolder());

/** Removes every file that was fetched or made for the signed-in user. To be called while somebody is signed in. */
export async function removeUserFiles(): Promise<void> {
  const container = mediaStorage.containerPath(accountStore.getUserId());
  const folders = new Set([container, userMediaFolder(), `${cachesFolder}/${folderName()}`]);
  await Promise.all([...folders].map(removeFolder));
}

/** Ids and extensions come from the server and from other users: only harmless characters of them become a path. */
const harmless = (text: string) => text.replace(/[^\p{L}\p{N}_-]/gu, '_');

export const mediaFileName = (fileId: string, filename: string) =>
  `${harmless(fileId)}.${harmless(fileExtension(filename))}`;

/** Asks the server for an address under which a file of a message or post can be fetched by anyone who has it. */
export async function signedMedia(
  messageId: string,
  fileId: string,
): Promise<{mediaUrl?: string; filename?: string; errors?: unknown}> {
  const [message, file] = [messageId, fileId].map(encodeURIComponent);
  const answer = await invokeAPICall({
    url: `api/1.1/zv/users/:userId/${message}/${file}/signedMediaURL`,
    method: HttpMethod.GET,
  });
  return answer?.data ?? {};
}

/** Gets the file onto the phone, unless it is there, and tells its path. */
async function fetchAttachment(messageId: string, fileId: string, filename: string): Promise<string> {
  const folder = previewFolder();
  const stored = folder + mediaFileName(fileId, filename);
  if (await exists(stored)) return stored;

  const {mediaUrl, filename: serverName, errors} = await signedMedia(messageId, fileId);
  if (errors || !mediaUrl) throw new Error('The server gives no address for this file.');
  await makeFolder(folder);
  const path = folder + mediaFileName(fileId, serverName || filename);
  if (!(await exists(path))) await downloadFile(mediaUrl, path).done;
  return path;
}

/**
 * Opens the one file of a message or post in the phone's own viewer. Tells `done` whether it did: when not, or when
 * there are other media too, the host shows them all in its gallery.
 */
export async function singleAttachementPreview(
  components: readonly PartSource[] | null | undefined,
  messageId: string,
  done: (isOpened: boolean) => void = () => {},
): Promise<void> {
  done(await openSingle(components ?? [], messageId).catch(() => false));
}

async function openSingle(components: readonly PartSource[], messageId: string): Promise<boolean> {
  const media = components.filter(isMedia);
  if (media.length !== 1 || media[0].componentType !== 'attachment') return false;
  const {componentFileId, componentData} = toPart(media[0]);
  const filename = componentData?.filename;
  if (!(await allowsStorage()) || !filename || !componentFileId) return false;
  await openFile(await fetchAttachment(messageId, componentFileId, filename));
  return true;
}
