import {kindOf, type FileKind} from '@/outbox/fileKinds';
import {fileDetails} from '@/platform/files';
import {lastStep} from '@/platform/filePaths';
import type {SharedItem} from '@/platform/sharedItems';
import type {SharedLinkData} from '@/store/slices/native';

export interface ReceivedFile {
  mType: FileKind;
  name: string;
  uri: string;
  /** The kind of file and the extension of its name, such as "image/png". */
  type: string;
  /** In bytes. */
  size: number;
}

/** An item from another app, ready to be sent. A link also contains its preview if that has loaded. */
export type SharedContent =
  | ReceivedFile
  | {mType: 'txt'; type: 'txt'; uri: string}
  | ({mType: 'url'; uri: string} & (SharedLinkData | {type: 'url'}));

async function toFile({fileName, extension}: SharedItem, uri: string): Promise<ReceivedFile> {
  const name = fileName || lastStep(uri);
  const named = kindOf(name);
  const mType = named === 'attachment' && extension ? kindOf(extension) : named;
  const prefix = mType === 'attachment' ? 'application' : mType;
  const details = await fileDetails(uri).catch(() => undefined);
  const type = `${prefix}/${name.slice(name.lastIndexOf('.') + 1)}`;
  return {mType, name, uri, type, size: details?.size ?? 0};
}

export const SharedFileClassifier = {
  /** Returns the shared item as a file, a link or a text. Returns undefined if it can't be sent. */
  async getReceivedFileObject(item: SharedItem): Promise<SharedContent | undefined> {
    const {weblink, text} = item;
    const address = item.contentUri ?? item.filePath;
    if (address) return toFile(item, address);
    if (weblink) return {mType: 'url', type: 'url', uri: weblink};
    if (text?.trim()) return {mType: 'txt', type: 'txt', uri: text};
    return undefined;
  },
};
