import type {Boards} from '@/database';
import {getUserId} from '@/lib/currentUser';
import {PresenceSocket} from '@/store/presence/PresenceSocket';

const CLOSED_MS = 3000;

/** Who types in an open board. A person's many events don't redraw the screen all the time. */
export class BoardTyping {
  private seen = new Set<string>();
  private timer?: ReturnType<typeof setTimeout>;

  /** The user types. */
  tell(board?: Boards) {
    const resourceId = board?._id;
    if (resourceId) PresenceSocket.sendDataToSocket('typing', {resourceId, userId: getUserId()});
  }

  /** The person to show after an event, if any. */
  heard(event: {resourceId?: string; userId?: string} | undefined, board?: Boards): string | undefined {
    const {resourceId, userId} = event ?? {};
    if (!userId || userId === getUserId() || !resourceId || resourceId !== board?._id) return undefined;
    return this.passes(userId) ? userId : undefined;
  }

  /** Somebody new always passes; a repeated event closes the way for a while, after which everybody is new. */
  private passes(userId: string): boolean {
    if (!this.seen.has(userId)) {
      this.seen.add(userId);
      return true;
    }
    if (this.timer) return false;
    this.timer = setTimeout(() => {
      this.seen.clear();
      this.timer = undefined;
    }, CLOSED_MS);
    return true;
  }

  close() {
    clearTimeout(this.timer);
  }
}
