import type {History} from './History';
import type {BoardRow, RowSource} from './RowSource';

interface Host<Row> {
  canBeUnread: (row: Row) => boolean;
  /** The row stands among those that can be read through from the newest one; there may be none. */
  onFound: (id?: string) => void;
  /** It lies further back. */
  onFoundFarBack: (id: string, serverId: string) => void;
}

/** How many newer ones come with it: the list opens there. */
const NEWER = 20;

/** Finds the item with which the unread ones of a list begin. */
export class FirstUnread<Row extends BoardRow> {
  /** The count for which the server has been asked. */
  private asked = 0;

  constructor(
    /** How many items are unread, until the first of them is found. */
    public count: number,
    private readonly source: RowSource<Row>,
    private readonly history: History,
    private readonly host: Host<Row>,
  ) {}

  /**
   * It can be told once nothing is missing between it and the newest one. The rows are made a little later than the
   * window knows what is missing.
   */
  async find() {
    if (!this.count) return;
    do await this.source.settled();
    while (!this.source.isSettled);
    const {isCurrent, hasFailed, isLate} = this.history;
    const {rows, window} = this.source;
    const {gaps, isAtNewest, isComplete, isRead} = window;
    if (!this.count || !isRead || !(isCurrent || hasFailed || isLate) || !isAtNewest) return;
    const end = rows.findIndex(row => gaps.has(row.id)) + 1;
    const joined = (end ? rows.slice(0, end) : rows).filter(this.host.canBeUnread);
    const first = joined[this.count - 1];
    const isAll = !end && isComplete;
    if (first || isAll) {
      this.count = 0;
      this.host.onFound((first ?? joined.at(-1))?.id);
    } else if (!isCurrent) {
      // Without the server only what is stored can tell.
      if (!end) void this.source.window.showOlder(this.count);
    } else if (this.asked !== this.count) void this.ask(this.count);
  }

  /** After a long absence it lies further back than the newest page reaches. */
  private async ask(count: number) {
    this.asked = count;
    const offset = Math.max(count - NEWER, 0);
    const ids = await this.history.find({part: 'offset', offset});
    await this.find();
    if (!ids) this.asked = 0; // the next change asks again
    const serverId = ids?.[Math.min(count - 1 - offset, ids.length - 1)];
    if (this.count !== count || !serverId) return;
    const item = await this.source.window.find({serverId}).catch(() => undefined);
    if (!item) return;
    this.count = 0;
    this.host.onFoundFarBack(item.id, serverId);
  }
}
