import type {ComponentData} from '@/database';
import {HttpMethod} from '@/store/api';
import {kindOf, type FileKind} from './fileKinds';
import type {MultipartFormData} from './MultipartFormData';
import {outlastAbsence} from './outlastAbsence';
import {sessionRequests, type Request} from './sessionRequests';
import {
  TRANSFER_TIMEOUT_MS,
  chunkBody,
  filePath,
  mergeBody,
  readPiece,
  thumbnailOf,
  type Piece,
  type UploadedFile,
  type UploadToken,
} from './uploadProtocol';

export interface UploaderProps<Component> {
  component: Component;
  userId: string;
  /** The REST client knows these two by itself. */
  accessToken?: string;
  tokenType?: string;
  fileContext?: string;
  onSuccess: (file: UploadedFile) => void;
  onFailure: (error?: unknown) => void;
  onProgress?: (...progress: any[]) => void;
  /** For uploads that are part of longer work, which may have begun in another session. */
  request?: Request;
}

/** What is sent: where its bytes are, and what a thumbnail is made from. */
export interface Source {
  name: string;
  path: string;
  uri: string;
}

const AT_ONCE = 5;

/** One file on its way to the server: token, pieces, merge. Its outcome is reported once. */
export abstract class ComponentUploader<
  Component extends {componentType?: string; componentData?: ComponentData},
  Chunk extends Piece,
> {
  protected fileType: FileKind = 'attachment';
  private thumbnailChunk: Promise<string | undefined> = Promise.resolve(undefined);
  private readonly request: Request;

  constructor(protected readonly props: UploaderProps<Component>) {
    this.request = outlastAbsence(props.request ?? sessionRequests());
  }

  sendComponent(): void {
    const {onSuccess, onFailure} = this.props;
    this.upload().then(onSuccess, error => (error === undefined ? onFailure() : onFailure(error)));
  }

  protected abstract upload(): Promise<UploadedFile>;
  protected abstract isTaken(chunk: Chunk): boolean;
  /** Remembers that the server has this piece. */
  protected abstract markTaken(chunk: Chunk): Promise<unknown> | void;

  /** Finds out what kind of file it is; a thumbnail is made while the file goes up. */
  protected validateFile({name, uri}: Source) {
    this.fileType = kindOf(name);
    this.thumbnailChunk = thumbnailOf(this.fileType, uri);
  }

  /** An attachment goes by the name that its message shows. */
  protected sentName(fileName: string): string {
    const {componentType, componentData} = this.props.component;
    return (componentType === 'attachment' && componentData?.filename) || fileName;
  }

  protected async getFileToken(): Promise<UploadToken> {
    const answer = await this.request({
      url: filePath(this.props.userId, 'token'),
      method: HttpMethod.POST,
    });
    if (!answer?.data?.fileToken) throw undefined;
    return answer.data;
  }

  /**
   * Sends what the server does not have yet, a few pieces at a time. The first failure ends it, once the pieces
   * under way have come to their end: a retry would send them a second time.
   */
  protected async uploadChunks(chunks: Chunk[], source: Source, fileToken: string): Promise<void> {
    const waiting = chunks.filter(chunk => !this.isTaken(chunk));
    const sendNext = async () => {
      try {
        for (let chunk = waiting.shift(); chunk; chunk = waiting.shift()) {
          await this.chunkRequest(chunk, source, fileToken);
        }
      } finally {
        waiting.length = 0;
      }
    };
    const ends = await Promise.allSettled(Array.from({length: AT_ONCE}, sendNext));
    for (const end of ends) if (end.status === 'rejected') throw end.reason;
  }

  private async chunkRequest(chunk: Chunk, {path, name}: Source, fileToken: string): Promise<void> {
    const data = await readPiece(path, chunk);
    const body = chunkBody(chunk.chunkNumber, fileToken, data, this.sentName(name));
    await this.send(HttpMethod.POST, `${fileToken}/chunk`, body);
    await this.markTaken(chunk);
  }

  protected async mergeRequest(upload: {
    totalChunks: number;
    fileToken: string;
    fileName: string;
    fileContext: string;
  }): Promise<UploadedFile> {
    const body = mergeBody({...upload, thumbnail: await this.thumbnailChunk});
    const answer = await this.send(HttpMethod.PUT, upload.fileToken, body);
    const merged = answer?.data;
    // No message can name a file without an id; for the picture of a person the answer itself tells enough.
    if (!merged || (!merged.fileId && upload.fileContext !== 'profile')) throw undefined;
    return merged;
  }

  private send(method: HttpMethod, rest: string, body: MultipartFormData) {
    return this.request({
      url: filePath(this.props.userId, rest),
      method,
      data: body.toString(),
      contentType: body.contentType,
      timeoutMs: TRANSFER_TIMEOUT_MS,
    });
  }
}
