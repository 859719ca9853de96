import {
  accountStore,
  type Boards,
  type ComponentPayload,
  type Components,
  type Messages,
  type Posts,
  type ReplyReference,
} from '@/database';
import {componentPayload, type Kind} from './componentPayload';
import {ResumableComponentUploader} from './ResumableComponentUploader';
import {sessionRequests} from './sessionRequests';
import type {UploadedFile} from './uploadProtocol';

export interface SenderProps<UploadItem> {
  uploadItem: UploadItem & {board?: Boards};
  onSuccess: () => void;
  onFailure: (error?: unknown) => void;
}

const nonEmpty = <T>(list?: T[]) => (list?.length ? list : undefined);

/** One attempt to send a stored message or post with its files. */
export abstract class Sender<Item extends Messages | Posts> {
  protected components: Components[] = [];
  private readonly uploaded = new Map<string, UploadedFile>();
  protected readonly request = sessionRequests();
  protected readonly userId = accountStore.getUserId() ?? '';

  constructor(
    protected readonly item: Item,
    private readonly kind: Kind,
  ) {}

  protected async readComponents() {
    this.components = await this.item.components.fetch().catch(() => []);
  }

  protected filesToUpload = () =>
    this.components.filter(part => part.componentType !== 'text' && !part.componentFileId);

  /** Uploads all files side by side; fails with the first that fails. */
  protected async start(): Promise<void> {
    await Promise.all(this.filesToUpload().map(part => this.uploadFileComponent(part)));
  }

  private async uploadFileComponent(component: Components): Promise<void> {
    const file = await new Promise<UploadedFile>((onSuccess, onFailure) =>
      new ResumableComponentUploader({
        onSuccess,
        onFailure,
        component,
        request: this.request,
        userId: this.userId,
        accessToken: accountStore.getAccessToken(),
        tokenType: accountStore.getTokenType(),
      }).sendComponent(),
    );
    this.uploaded.set(component.id, file);
  }

  /** What messages and posts have in common; absent fields are left out of the JSON. */
  protected async content(replyTo?: ReplyReference) {
    const payloads = await Promise.all(
      this.components.map(part => componentPayload(part, this.kind, this.uploaded.get(part.id))),
    );
    const {clientId, linkPreviews, everyoneMentioned, mentions} = this.item;
    return {
      clientId,
      linkPreviews: nonEmpty(linkPreviews),
      components: payloads.filter((payload): payload is ComponentPayload => !!payload),
      replyTo: replyTo && {type: replyTo.type, messageId: replyTo.messageId, boardId: replyTo.boardId},
      everyoneMentioned: everyoneMentioned || undefined,
      mentions: nonEmpty(mentions),
    };
  }
}
