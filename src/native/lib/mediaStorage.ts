import {appGroupPath} from '@/platform/appGroup';
import {
  copyFile,
  documentsFolder,
  exists,
  makeFolder,
  removeFile,
  safeFileName,
  sharedStorageFolder,
} from '@/platform/files';
import {isAndroid, isIOS} from '@/platform/flags';
import {timeUuid} from './ids';
import {allowsStorage} from './storageAccess';

export const Asset = {audio: 'audio', video: 'video', image: 'image', attachment: 'attachment'} as const;
export type AssetKind = keyof typeof Asset;

const none = {width: 0, height: 0};
const large = {width: 1280, height: 1280};
const small = {width: 320, height: 240};

const kinds = {
  audio: {idPrefix: 'A_', fileExtension: 'm4a', folder: 'audios', thumbnailExtension: '', maxSize: none, minSize: none, compressionBitRate: 48000, maxDuration: 300}, // prettier-ignore
  video: {idPrefix: 'V_', fileExtension: 'mp4', folder: 'videos', thumbnailExtension: 'png', maxSize: large, minSize: small, compressionBitRate: 256000, maxDuration: 300}, // prettier-ignore
  image: {idPrefix: 'I_', fileExtension: 'jpg', folder: 'images', thumbnailExtension: 'png', maxSize: large, minSize: small, compressionBitRate: 0, maxDuration: 0}, // prettier-ignore
  attachment: {idPrefix: 'AT_', fileExtension: '', folder: 'attachments', thumbnailExtension: '', maxSize: none, minSize: none, compressionBitRate: 0, maxDuration: 0}, // prettier-ignore
};
const rules = (kind: string): Partial<(typeof kinds)[AssetKind]> =>
  Object.hasOwn(kinds, kind) ? kinds[kind as AssetKind] : {};

/** Current Android versions let no app make a folder at the top of the shared storage. */
let usesSharedStorage = isAndroid;

function rootFolder(): string {
  if (isAndroid) return `${usesSharedStorage ? sharedStorageFolder : documentsFolder}/`;
  return appGroupPath.path || `${documentsFolder}/`;
}

function containerPath(userId?: string): string {
  const root = `${rootFolder()}${safeFileName(userId || 'ZolvaV2')}/`;
  if (isIOS) createDirectory(root).catch(() => {});
  return root;
}

/** Makes a folder unless it is there; on Android the shared storage needs the user's leave first. */
async function createDirectory(path: string): Promise<true> {
  if (isAndroid && path.startsWith(sharedStorageFolder) && !(await allowsStorage())) {
    throw new Error('The phone’s storage may not be used.');
  }
  await makeFolder(path);
  return true;
}

/** Only starts making them. */
async function createMediaDirectories(root: string): Promise<void> {
  for (const folder of ['audios', 'videos', 'images', 'attachments']) {
    createDirectory(root + folder).catch(() => {});
  }
}

/** Makes the user's container; an error is given back, not thrown, so that signing in goes on. */
async function configureZolvaContainer(userId?: string): Promise<unknown> {
  try {
    const root = containerPath(userId);
    if (!(await exists(root))) await createDirectory(root);
    return await createMediaDirectories(root);
  } catch (error) {
    if (!usesSharedStorage) return error;
    usesSharedStorage = false;
    return configureZolvaContainer(userId);
  }
}

/** On Android picked files stay where the picker has put its copy. */
async function copyItem(from: string, to: string): Promise<true> {
  if (isIOS) await copyFile(from, to);
  return true;
}

async function removeItem(path: string): Promise<boolean> {
  try {
    if (!(await exists(path))) return false;
    await removeFile(path);
    return true;
  } catch {
    return false;
  }
}

async function saveItem(from: string, to: string): Promise<boolean> {
  await removeItem(to);
  return copyItem(from, to).catch(() => false);
}

const folder = (kind: string) => rules(kind).folder;
const fileExtension = (kind: string) => rules(kind).fileExtension;
const thumbnailExtension = (kind: string) => rules(kind).thumbnailExtension;
const fileName = (id: string, kind: string, extension = '') => `${id}.${fileExtension(kind) || extension}`;
const thumbnailFileName = (name: string, kind: string) => `${name}.${thumbnailExtension(kind) ?? ''}`;
const folderPath = (kind: string, userId?: string) => `${containerPath(userId)}${folder(kind)}`;

/** The place on this phone for each user's media. */
export const mediaStorage = {
  containerPath,
  configureZolvaContainer,
  createDirectory,
  createMediaDirectories,
  copyItem,
  removeItem,
  saveItem,
  folder,
  fileExtension,
  thumbnailExtension,
  fileType: (kind: string) => (Object.hasOwn(kinds, kind) ? kind : undefined),
  maxSize: (kind: string) => rules(kind).maxSize,
  minSize: (kind: string) => rules(kind).minSize,
  compressionBitRate: (kind: string) => rules(kind).compressionBitRate ?? 0,
  maxDuration: (kind: string) => rules(kind).maxDuration ?? 0,
  getUUID: (kind: string) => `${rules(kind).idPrefix ?? 'AT_'}${timeUuid()}`,
  fileName,
  path: (id: string, kind: string, extension?: string, userId?: string) =>
    `${folderPath(kind, userId)}/${fileName(id, kind, extension)}`,
  thumbnailFileName,
  thumbnailPath: (id: string, kind: string, userId?: string) =>
    `${folderPath(kind, userId)}/${thumbnailFileName(`${id}_thumbnail`, kind)}`,
};
