import {moment} from './answerAge';
import {stretchAt, withStretch, type Stretch} from './stretches';

type LinkChange = 'opened' | 'caught up' | 'closed';

/** What is known of a list since the link has opened. */
interface Followed {
  /** The time of the last item that it was known to have, and the moment of which that is true. */
  newest?: {time: number; at: number};
  /** Of which times everything was asked for since: the link tells of every change there. */
  checked: readonly Stretch[];
  /** Whether the link has gone on telling: of what happens without the user it says nothing. */
  isTold: () => boolean;
}

/**
 * What the live link has told without a break. Only an unbroken link makes what it brings join what was known
 * before: whatever happens while it is down has to be asked for.
 */
class LiveLink {
  private openedAt = Infinity;
  /** All boards that changed before this moment have been brought by a sync since the link opened. */
  private caughtUpAt = 0;
  /** By the record to which a list belongs: one that is deleted and comes back begins anew. */
  private followed = new WeakMap<object, Followed>();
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
    this.caughtUpAt = 0;
    this.followed = new WeakMap();
    this.tell('closed');
  }
  /** Told by a sync, with the moment at which it was asked for. */
  caughtUp(askedAt: number) {
    if (this.isCaughtUp || !this.stoodAt(askedAt)) return;
    this.caughtUpAt = askedAt;
    this.tell('caught up');
  }
  private tell(change: LinkChange) {
    for (const listener of [...this.listeners]) listener(change);
  }

  /** Whether the link has stood ever since. */
  stoodAt = (at: number) => this.openedAt <= at;
  /** Whether a sync has brought all changes since the link opened. */
  get isCaughtUp() {
    return this.caughtUpAt > 0;
  }
  /** Whether that sync was asked for since this moment. */
  isCaughtUpSince = (at: number) => this.isCaughtUp && this.caughtUpAt >= at;

  private of(owner: object) {
    const known = this.followed.get(owner) ?? {checked: [], isTold: () => true};
    this.followed.set(owner, known);
    return known;
  }
  /** Nothing that comes after this time can be missed any more. */
  follow(owner: object, time: number, at = moment()) {
    if (!this.isOpen) return;
    const known = this.of(owner);
    known.newest = {time: Math.max(time, known.newest?.time ?? 0), at};
  }
  /** The time up to which a list was known at that moment or later. */
  knownTo(owner: object, since: number) {
    const newest = this.followed.get(owner)?.newest;
    return newest && newest.at >= since ? newest.time : undefined;
  }

  check(owner: object, stretch: Stretch, isTold: () => boolean) {
    const known = this.of(owner);
    known.checked = withStretch(known.isTold() ? known.checked : [], stretch);
    known.isTold = isTold;
  }
  /** Whether what is stored of this time is as the server has it now. */
  isChecked(owner: object, time: number) {
    const known = this.followed.get(owner);
    return !!known?.isTold() && !!stretchAt(known.checked, time);
  }

  /** Answers how to stop. */
  onChange(listener: (change: LinkChange) => void) {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }
}

export const liveLink = new LiveLink();
