import {kindOf, type FileKind} from '@/outbox/fileKinds';
import {fileDetails} from '@/platform/files';
import {lastStep} from '@/platform/filePaths';
import type {SharedItem} from '@/platform/sharedItems';

/** The preview of a shared link. */
export interface SharedLinkData {
  type: 'link';
  text: string;
  title?: string;
  description?: string;
  source?: string;
  url?: string;
  previewType?: string;
  site?: string;
  image?: unknown;
  video?: unknown;
}

export interface SharedFile {
  mType: FileKind;
  name: string;
  uri: string;
  /** The kind, and the extension as the name has it. */
  type: string;
  /** In bytes. */
  size: number;
}

/** Something that another app has shared, ready to be sent. A link carries its preview once that is known. */
export type SharedContent =
  | SharedFile
  | {mType: 'txt'; type: 'txt'; uri: string}
  | ({mType: 'url'; uri: string} & (SharedLinkData | {type: 'url'}));

async function toFile({fileName, extension}: SharedItem, uri: string): Promise<SharedFile> {
  const name = fileName || lastStep(uri);
  const named = kindOf(name);
  const mType = named === 'attachment' && extension ? kindOf(extension) : named;
  const prefix = mType === 'attachment' ? 'application' : mType;
  const details = await fileDetails(uri).catch(() => undefined);
  const type = `${prefix}/${name.slice(name.lastIndexOf('.') + 1)}`;
  return {mType, name, uri, type, size: details?.size ?? 0};
}

export const SharedFileClassifier = {
  /** What a shared item is: a file, a link or a text; nothing for what can't be sent. */
  async getReceivedFileObject(item: SharedItem): Promise<SharedContent | undefined> {
    const {weblink, text} = item;
    const address = item.contentUri ?? item.filePath;
    if (address) return toFile(item, address);
    if (weblink) return {mType: 'url', type: 'url', uri: weblink};
    if (text?.trim()) return {mType: 'txt', type: 'txt', uri: text};
    return undefined;
  },
};
