import {fetchFile} from '@/components/message/fetchFile';
import {unsentFile} from '@/outbox/unsentFile';
import type {MediaViewItem} from './mediaItems';

export interface MediaFile {
  /** The path on this phone. Undefined until the file is downloaded. */
  path?: string;
  isLoading?: boolean;
  /** From 0 to 1. Undefined until the download has started. */
  progress?: number;
  hasFailed?: boolean;
}

/** Downloads the files of a gallery. Each file is downloaded only once. */
export class MediaFiles {
  private files = new Map<string, MediaFile>();
  private ending = new AbortController();

  constructor(private changed: () => void) {}

  of = ({componentId}: MediaViewItem): MediaFile => this.files.get(componentId) ?? {};

  /** Downloads a file. Also resolves if that fails. */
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

  /** Cancels all downloads and removes incomplete files. */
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
