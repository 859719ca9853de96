import {exists, removeFile} from '@/platform/files';
import {mediaStorage, type AssetKind} from '../mediaStorage';

// Nothing uses these limits yet, so changing them has no effect.

const none = {width: 0, height: 0};
const large = {width: 1280, height: 1280};
const small = {width: 320, height: 240};

const limits = {
  audio: {thumbnailExtension: '', maxSize: none, minSize: none, compressionBitRate: 48000, maxDuration: 300},
  video: {thumbnailExtension: 'png', maxSize: large, minSize: small, compressionBitRate: 256000, maxDuration: 300}, // prettier-ignore
  image: {thumbnailExtension: 'png', maxSize: large, minSize: small, compressionBitRate: 0, maxDuration: 0},
  attachment: {thumbnailExtension: '', maxSize: none, minSize: none, compressionBitRate: 0, maxDuration: 0},
};
const isKind = (kind: string): kind is AssetKind => Object.hasOwn(limits, kind);
const of = (kind: string): Partial<(typeof limits)[AssetKind]> => (isKind(kind) ? limits[kind] : {});

async function removeItem(path: string): Promise<boolean> {
  try {
    if (!(await exists(path))) return false;
    await removeFile(path);
    return true;
  } catch {
    return false;
  }
}

const thumbnailExtension = (kind: string) => of(kind).thumbnailExtension;
const thumbnailFileName = (name: string, kind: string) => `${name}.${thumbnailExtension(kind) ?? ''}`;

export const mediaLimits = {
  fileType: (kind: string) => (isKind(kind) ? kind : undefined),
  maxSize: (kind: string) => of(kind).maxSize,
  minSize: (kind: string) => of(kind).minSize,
  compressionBitRate: (kind: string) => of(kind).compressionBitRate ?? 0,
  maxDuration: (kind: string) => of(kind).maxDuration ?? 0,
  thumbnailExtension,
  thumbnailFileName,
  thumbnailPath: (id: string, kind: string, userId?: string) =>
    `${mediaStorage.containerPath(userId)}${mediaStorage.folder(kind)}/${thumbnailFileName(`${id}_thumbnail`, kind)}`,
  removeItem,
  /** Copies a file and replaces an existing one. */
  async saveItem(from: string, to: string): Promise<boolean> {
    await removeItem(to);
    return mediaStorage.copyItem(from, to).catch(() => false);
  },
};
