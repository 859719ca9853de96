import {
  accountStore,
  type ComponentPayload,
  type Components,
  type Messages,
  type Posts,
  type ReplyReference,
} from '@/database';
import {isRewritten} from '@/database/operations/freshness';
import {moment} from '@/lib/answerAge';
import {getUserId} from '@/lib/currentUser';
import {dropOutgoing} from '@/platform/outgoing';
import {asWritten, componentPayload, type Kind, type Part} from './componentPayload';
import {pathsOf, ResumableComponentUploader} from './ResumableComponentUploader';
import {SILENCE, sessionRequests} from './sessionRequests';
import {takeTurn} from './turns';
import type {UploadedFile} from './uploadProtocol';

const nonEmpty = <T>(list?: T[]) => (list?.length ? list : undefined);

/** One attempt to send a stored message or post with its files. The stored state tells how it went. */
export abstract class Sender<Item extends Messages | Posts> {
  protected components: Components[] = [];
  /** What it sends, as it is written now: the rows may change while it waits or is under way. */
  private parts: Part[] = [];
  protected readonly written: Pick<
    Item,
    'isEdited' | 'clientId' | 'linkPreviews' | 'everyoneMentioned' | 'mentions'
  >;
  protected readonly takenAt = moment();
  private readonly componentsRead: Promise<void>;
  private readonly uploaded = new Map<string, UploadedFile>();
  protected readonly request = sessionRequests();
  protected readonly userId = getUserId() ?? '';

  constructor(
    protected readonly item: Item,
    private readonly kind: Kind,
  ) {
    const {isEdited, clientId, linkPreviews, everyoneMentioned, mentions} = item;
    this.written = {isEdited, clientId, linkPreviews, everyoneMentioned, mentions};
    this.componentsRead = this.takeComponents();
  }

  /** Never fails. */
  abstract sendAction(): Promise<void>;

  /** Whether the item was edited after this attempt took what it sends. */
  isOutdated = () => isRewritten(this.item, this.takenAt);

  private async takeComponents() {
    this.components = await this.item.components.fetch().catch(() => []);
    this.parts = this.components.map(asWritten);
  }
  protected readComponents = () => this.componentsRead;

  protected filesToUpload = () =>
    this.components.filter(part => part.componentType !== 'text' && !part.componentFileId);

  /** Uploads all files side by side; fails with the first that fails. */
  protected async start(): Promise<void> {
    await Promise.all(this.filesToUpload().map(part => this.uploadFileComponent(part)));
  }

  /**
   * What is written in one place arrives in the order written, except that nothing waits for the files of another.
   * `prepare` gets ready whatever else is needed before it can be sent.
   */
  protected async inTurn(place: string, send: () => Promise<void>, prepare = async () => {}): Promise<void> {
    const line = `${this.userId} ${place}`; // nobody waits for what somebody else has left under way
    let turn = takeTurn(line);
    try {
      await this.readComponents();
      await prepare();
      if (this.filesToUpload().length) {
        turn.end();
        await this.start();
        turn = takeTurn(line);
      }
      await turn.comes;
      await send();
    } catch (failure) {
      // Those behind would only wait as long in vain, one after the other.
      if (failure === SILENCE) turn.end(failure);
      throw failure;
    } finally {
      turn.end();
    }
  }

  /** From now on they come from the server, like all others. */
  protected async dropFiles(): Promise<void> {
    await this.readComponents();
    await Promise.all((await pathsOf(this.components)).map(dropOutgoing));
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
      this.parts.map(part => componentPayload(part, this.kind, this.uploaded.get(part.id))),
    );
    const {clientId, linkPreviews, everyoneMentioned, mentions} = this.written;
    return {
      clientId,
      linkPreviews: nonEmpty(linkPreviews),
      components: payloads.filter((payload): payload is ComponentPayload => !!payload),
      replyTo: replyTo && {type: replyTo.type, messageId: replyTo.messageId, boardId: replyTo.boardId},
      everyoneMentioned: everyoneMentioned || undefined,
      mentions: nonEmpty(mentions),
    };
  }

  /** Whether the server has the parts as they were sent: it may know an edited item as it was at first. */
  protected hasParts(copy: Copy | undefined, sent: Copy): boolean {
    const words = ({components}: Copy) =>
      JSON.stringify(components?.map(({componentId, componentBody = ''}) => [componentId, componentBody]));
    return !!copy && words(copy) === words(sent);
  }
}

type Copy = {components?: ComponentPayload[] | null};
