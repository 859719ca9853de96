import {moment} from './responseAge';
import {stretchAt, withStretch, type Stretch} from './stretches';

type LinkChange = 'opened' | 'caught up' | 'closed';

/**
 * Which items of a list of messages, posts or comments are up to date, because the socket connection has
 * reported all changes since they were loaded.
 */
interface Followed {
  /**
   * The time of the newest item. The server had no newer one at the moment `at` (see `responseAge.ts`), and
   * events have reported all items since then.
   */
  newest?: {time: number; at: number};
  /**
   * The time ranges that were loaded since the connection opened. Events have reported every later change in
   * them.
   */
  checked: readonly Stretch[];
  /** Whether events still report changes of this list. They don't after the user has left the board. */
  getsEvents: () => boolean;
}

/**
 * Tracks which lists are up to date because the app has missed no event. While the socket connection is
 * closed, events are lost, and the app has to request the changes.
 */
class SocketState {
  private openedAt = Infinity;
  /** When the first sync after the connection opened was requested. 0 until that sync has ended. */
  private caughtUpAt = 0;
  /**
   * What is known about each list, by the record that owns it. If the record is deleted and created again,
   * the new one has no entry here.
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
  /**
   * Called after a sync, with the moment at which it was requested. Tells the listeners about the first sync of
   * each connection. Without a connection, tells them about every sync, because some networks only block the
   * socket.
   */
  caughtUp(askedAt: number) {
    if (this.isOpen) {
      if (this.isCaughtUp || !this.isOpenSince(askedAt)) return;
      this.caughtUpAt = askedAt;
    }
    this.tell('caught up');
  }
  private tell(change: LinkChange) {
    for (const listener of [...this.listeners]) listener(change);
  }

  /** Whether the connection has been open since this moment. */
  isOpenSince = (at: number) => this.openedAt <= at;
  /** Whether a sync has brought all changes that the app missed while the connection was closed. */
  get isCaughtUp() {
    return this.caughtUpAt > 0;
  }
  /** Whether a sync that was requested at this moment or later has brought all missed changes. */
  isCaughtUpSince = (at: number) => this.isCaughtUp && this.caughtUpAt >= at;

  private of(owner: object) {
    const known = this.followed.get(owner) ?? {checked: [], getsEvents: () => true};
    this.followed.set(owner, known);
    return known;
  }
  /**
   * Notes the time of the newest item that the server had at the moment `at`. Events will report all newer
   * ones.
   */
  follow(owner: object, time: number, at = moment()) {
    if (!this.isOpen) return;
    const known = this.of(owner);
    known.newest = {time: Math.max(time, known.newest?.time ?? 0), at};
  }
  /**
   * Returns the time of the newest item, as noted by `follow`. Returns undefined if it was noted for a moment
   * before `since`.
   */
  knownTo(owner: object, since: number) {
    const newest = this.followed.get(owner)?.newest;
    return newest && newest.at >= since ? newest.time : undefined;
  }

  check(owner: object, stretch: Stretch, getsEvents: () => boolean) {
    const known = this.of(owner);
    known.checked = withStretch(known.getsEvents() ? known.checked : [], stretch);
    known.getsEvents = getsEvents;
  }
  /** Whether it is certain that the stored items of this time are the same as on the server. */
  isChecked(owner: object, time: number) {
    const known = this.followed.get(owner);
    return !!known?.getsEvents() && !!stretchAt(known.checked, time);
  }

  /** Returns a function that removes the listener. */
  onChange(listener: (change: LinkChange) => void) {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }
}

export const socketState = new SocketState();
