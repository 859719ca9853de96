import {mediaFileName, signedMedia, userMediaFolder} from '@/components/message/singleAttachementPreview';
import {downloadFile, exists, makeFolder, type Download} from '@/platform/files';
import type {MediaViewItem} from './mediaItems';

export interface MediaFile {
  /** Where it lies on this phone, once it does. */
  path?: string;
  isLoading?: boolean;
  /** From 0 to 1, once the download has begun. */
  progress?: number;
  hasFailed?: boolean;
}

/** Gets the files of a gallery onto the phone. Those that are there stay and are never fetched again. */
export class MediaFiles {
  private files = new Map<string, MediaFile>();
  private downloads = new Set<Download>();
  private hasEnded = false;

  constructor(private changed: () => void) {}

  of = ({componentId}: MediaViewItem): MediaFile => this.files.get(componentId) ?? {};

  /** Ends when the file is there, or can't be had. */
  async get(item: MediaViewItem): Promise<void> {
    const {path, isLoading} = this.of(item);
    if (path || isLoading) return;
    this.set(item, {isLoading: true});
    try {
      this.set(item, {path: await this.find(item)});
    } catch {
      this.set(item, {hasFailed: true});
    }
  }

  /** Cancels what is on its way; nothing of it is left behind. */
  end() {
    this.hasEnded = true;
    for (const download of this.downloads) download.cancel();
  }

  private set({componentId}: MediaViewItem, file: MediaFile) {
    if (this.hasEnded) return;
    this.files.set(componentId, file);
    this.changed();
  }

  private async find(item: MediaViewItem): Promise<string | undefined> {
    const {componentFileId, filename, pickedFile, messageId} = item;
    if (!componentFileId) return pickedFile && (await exists(pickedFile)) ? pickedFile : undefined;
    if (!filename) return undefined;
    const folder = userMediaFolder();
    const stored = folder + mediaFileName(componentFileId, filename);
    if (await exists(stored)) return stored;

    // Each file has a request of its own: turning the pages quickly must not cost one its answer.
    const {mediaUrl, filename: serverName, errors} = await signedMedia(messageId, componentFileId);
    if (errors || !mediaUrl) throw new Error('The server gives no address for this file.');
    await makeFolder(folder);
    const path = folder + mediaFileName(componentFileId, serverName || filename);
    if (await exists(path)) return path;
    if (this.hasEnded) return undefined;
    return (await this.download(item, mediaUrl, path)) ? path : undefined;
  }

  private async download(item: MediaViewItem, url: string, path: string): Promise<boolean> {
    const download = downloadFile(url, path, share =>
      this.set(item, {isLoading: true, progress: Number(share.toFixed(2))}),
    );
    this.downloads.add(download);
    try {
      return await download.done;
    } finally {
      this.downloads.delete(download);
    }
  }
}
