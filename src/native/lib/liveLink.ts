import {moment} from './answerAge';

type LinkChange = 'opened' | 'caught up' | 'closed';

/**
 * What the live link has told without a break. Only an unbroken link makes what it brings join what was known
 * before: whatever happens while it is down has to be asked for.
 */
class LiveLink {
  private openedAt = Infinity;
  /** All boards that changed before the link opened have been brought by a sync since. */
  isCaughtUp = false;
  /** The lists of which nothing new can be missed, and the time of the last item that each was known to have. */
  private readonly followed = new Map<string, number>();
  private readonly listeners = new Set<(change: LinkChange) => void>();

  get isOpen() {
    return this.openedAt !== Infinity;
  }

  opened() {
    this.closed();
    this.openedAt = moment();
    this.tell('opened');
  }
  closed() {
    if (!this.isOpen) return;
    this.openedAt = Infinity;
    this.isCaughtUp = false;
    this.followed.clear();
    this.tell('closed');
  }
  /** Told by a sync, with the moment at which it was asked for. */
  caughtUp(askedAt: number) {
    if (this.isCaughtUp || !this.stoodAt(askedAt)) return;
    this.isCaughtUp = true;
    this.tell('caught up');
  }
  private tell(change: LinkChange) {
    for (const listener of [...this.listeners]) listener(change);
  }

  /** Whether the link has stood ever since. */
  stoodAt = (at: number) => this.openedAt <= at;

  /** Nothing that comes after this time can be missed any more. */
  follow(listId: string, time: number) {
    if (this.isOpen) this.followed.set(listId, Math.max(time, this.followed.get(listId) ?? 0));
  }
  knownTo = (listId: string) => this.followed.get(listId);

  /** Answers how to stop. */
  onChange(listener: (change: LinkChange) => void) {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }
}

export const liveLink = new LiveLink();
