import type {Boards} from '@/database';
import {getUserId} from '@/lib/currentUser';
import {PresenceSocket} from '@/store/presence/PresenceSocket';

const IGNORED_MS = 3000;

/** Sends and receives the events about people who are typing in an open chat or room. */
export class BoardTyping {
  private seen = new Set<string>();
  private timer?: ReturnType<typeof setTimeout>;

  sendTyping(board?: Boards) {
    const resourceId = board?._id;
    if (resourceId) PresenceSocket.sendDataToSocket('typing', {resourceId, userId: getUserId()});
  }

  /**
   * Returns the id of the person who is typing in this board. Undefined if the event changes nothing on the
   * screen.
   */
  personOf(event: {resourceId?: string; userId?: string} | undefined, board?: Boards): string | undefined {
    const {resourceId, userId} = event ?? {};
    if (!userId || userId === getUserId() || !resourceId || resourceId !== board?._id) return undefined;
    return this.isNew(userId) ? userId : undefined;
  }

  /**
   * Whether an event changes what is shown. A person who types sends many events, and most of them are
   * ignored, because each would render the screen again.
   */
  private isNew(userId: string): boolean {
    if (!this.seen.has(userId)) {
      this.seen.add(userId);
      return true;
    }
    if (this.timer) return false;
    this.timer = setTimeout(() => {
      this.seen.clear();
      this.timer = undefined;
    }, IGNORED_MS);
    return true;
  }

  close() {
    clearTimeout(this.timer);
  }
}
