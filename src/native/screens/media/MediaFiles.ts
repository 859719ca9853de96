import {fetchFile} from '@/components/message/fetchFile';
import {unsentFile} from '@/outbox/unsentFile';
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
  private ending = new AbortController();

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
    this.ending.abort();
  }

  private set({componentId}: MediaViewItem, file: MediaFile) {
    if (this.ending.signal.aborted) return;
    this.files.set(componentId, file);
    this.changed();
  }

  private async find(item: MediaViewItem): Promise<string | undefined> {
    const {componentId, componentFileId, filename, messageId} = item;
    const unsent = await unsentFile(componentId);
    if (unsent) return unsent;
    if (!componentFileId || !filename) return undefined;
    return fetchFile(
      {messageId, fileId: componentFileId, filename},
      {
        toKeep: true,
        signal: this.ending.signal,
        report: share => this.set(item, {isLoading: true, progress: Number(share.toFixed(2))}),
      },
    );
  }
}
