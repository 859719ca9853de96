import {moment} from './answerAge';
import {stretchAt, withStretch, type Stretch} from './stretches';

type LinkChange = 'opened' | 'caught up' | 'closed';

/** What is known about a list since the socket connection opened. */
interface Followed {
  /** The time of the latest known item, and when (in moments of `answerAge.ts`) that was true. */
  newest?: {time: number; at: number};
  /**
   * The time ranges that were loaded since the connection opened. Events have reported every later change in
   * them.
   */
  checked: readonly Stretch[];
  /** Whether the server still sends events for this list. It sends none for boards that the user has left. */
  isTold: () => boolean;
}

/**
 * Tracks what the socket connection has reported without a break. While it is closed, events are lost, and
 * the changes have to be requested.
 */
class LiveLink {
  private openedAt = Infinity;
  /** When the sync was requested that brought all changes since the connection opened. 0 before that. */
  private caughtUpAt = 0;
  /**
   * By the record that owns the list. A record that is deleted and created again is a new object, and starts
   * again.
   */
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
  /** Called after a sync, with the moment at which it was requested. */
  caughtUp(askedAt: number) {
    if (this.isCaughtUp || !this.stoodAt(askedAt)) return;
    this.caughtUpAt = askedAt;
    this.tell('caught up');
  }
  private tell(change: LinkChange) {
    for (const listener of [...this.listeners]) listener(change);
  }

  /** Whether the connection has been open since this moment. */
  stoodAt = (at: number) => this.openedAt <= at;
  /** Whether a sync has brought all changes since the connection opened. */
  get isCaughtUp() {
    return this.caughtUpAt > 0;
  }
  /** Whether that sync was requested after this moment. */
  isCaughtUpSince = (at: number) => this.isCaughtUp && this.caughtUpAt >= at;

  private of(owner: object) {
    const known = this.followed.get(owner) ?? {checked: [], isTold: () => true};
    this.followed.set(owner, known);
    return known;
  }
  /** Notes that a list is complete up to this time, and that events will report every newer item. */
  follow(owner: object, time: number, at = moment()) {
    if (!this.isOpen) return;
    const known = this.of(owner);
    known.newest = {time: Math.max(time, known.newest?.time ?? 0), at};
  }
  /** Returns the time up to which the list was complete at this moment or later. */
  knownTo(owner: object, since: number) {
    const newest = this.followed.get(owner)?.newest;
    return newest && newest.at >= since ? newest.time : undefined;
  }

  check(owner: object, stretch: Stretch, isTold: () => boolean) {
    const known = this.of(owner);
    known.checked = withStretch(known.isTold() ? known.checked : [], stretch);
    known.isTold = isTold;
  }
  /** Whether the stored items of this time are the same as on the server. */
  isChecked(owner: object, time: number) {
    const known = this.followed.get(owner);
    return !!known?.isTold() && !!stretchAt(known.checked, time);
  }

  /** Returns a function that removes the listener. */
  onChange(listener: (change: LinkChange) => void) {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }
}

export const liveLink = new LiveLink();
