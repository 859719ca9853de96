import {Q, type Database, type Model} from '@nozbe/watermelondb';
import {combineLatest, of, type Subscription} from 'rxjs';
import {ResourceState, tableNames, type Boards, type Posts} from '@/database';
import {isDraft} from '@/database/operations';
import {
  conditionsOf,
  isFromServer,
  isNeverSent,
  neverSent,
  serverIdOf,
  timeIn,
} from '@/database/operations/history';
import type {ItemList} from '@/database/operations/history';
import {liveLink} from '@/lib/liveLink';
import {BEGINNING, areJoined, readStretches, stretchAt, type Stretch} from '@/lib/stretches';
import {CONTAINS, containing, isFoundIn} from '@/lib/search';
import type {PageWish} from './History';

/** What a list shows: messages, posts or comments. */
export interface ItemKind extends ItemList {
  /** The column by which the parts of an item name it. */
  partOf: 'message_id' | 'post_id';
  /** The list is told anew when one of these changes. */
  columns: string[];
}

/** Names an item by its record or by the server's id. */
export type Target = {id: string} | {serverId: string};

/**
 * The stretch of a board's stored items that its list holds: the newest ones, or those around an item that was
 * looked up. It grows by pages in both directions, so nothing that it does depends on how much is stored.
 */
export class ItemWindow<T extends Model> {
  /** The newest first. */
  items: T[] = [];
  /** Whether the items have been read: before, it can't tell what there is. */
  isRead = false;
  /** The record ids of those items above which something is missing that the server has. */
  gaps: ReadonlySet<string> = new Set();
  /** Whether it holds the very first item. */
  isComplete = false;
  private stretches: readonly Stretch[] = [];
  /** The record that keeps account of them. */
  private record?: Boards | Posts;
  /** A chat that was begun here and not sent yet has nothing elsewhere. */
  private isUnknownToServer = false;
  private owner?: Subscription;
  private from = 0;
  private to = Infinity;
  private subscription?: Subscription;
  /** Raised by every change of the bounds: an older one that is still being worked out gives way. */
  private turn = 0;
  /** The latest change of the bounds, for as long as it is being worked out. */
  private moving?: Promise<void>;
  private readonly conditions: Q.Clause[];
  /** Typed so that a window of messages is one of records, too. */
  private readonly tell: (items: any[]) => void;

  constructor(
    private readonly database: Database,
    private readonly kind: ItemKind,
    tell: (items: T[]) => void,
  ) {
    this.tell = tell;
    this.conditions = conditionsOf(kind);
  }

  /** Whether new items appear in it by themselves. */
  get isAtNewest() {
    return this.to === Infinity;
  }
  /** Whether older items are stored that it doesn't hold. */
  get hasOlderStored() {
    return this.from > 0;
  }

  /** Also of an item that never got a time. */
  timeOf = (item: Model) => timeIn(this.kind, item);

  /** Whether more is stored beside it than the item alone. */
  hasNeighbours(item: T): boolean {
    const stretch = stretchAt(this.stretches, this.timeOf(item));
    return !!stretch && stretch[0] < stretch[1];
  }

  /** How far from this time on nothing is missing. */
  private async newerEnd(time: number): Promise<number> {
    const end = stretchAt(this.stretches, time)?.[1] ?? time;
    const newer = await this.database
      .get<T>(this.kind.table)
      .query(
        ...this.conditions,
        Q.where(this.kind.time, Q.gt(end)),
        Q.where('messageState', ResourceState.SENT),
      )
      .fetch();
    return newer.some(isFromServer) ? end : Infinity;
  }

  /**
   * Asks for what an absence may have changed among these items: each was stored before, and nobody has asked for it
   * since the live link is back.
   */
  wishToCheck(from: number, to: number): PageWish | undefined {
    const {record, stretches} = this;
    const sent = this.items.filter(isFromServer);
    const isOld = (item: T) => !!record && !liveLink.isChecked(record, this.timeOf(item));
    const at = sent.findIndex((item, index) => index >= from && index <= to && isOld(item));
    if (at < 0) return undefined;
    const newer = sent[at - 1] as T | undefined;
    if (!newer || !areJoined(stretches, this.timeOf(sent[at]), this.timeOf(newer))) {
      return {part: 'around', id: serverIdOf(sent[at])};
    }
    return {part: 'older', than: {id: serverIdOf(newer), time: this.timeOf(newer), newerCount: at - 1}};
  }

  showNewest = (count: number) => this.move(async () => [await this.olderBound(Infinity, count), Infinity]);

  /** Answers whether more was stored. */
  async showOlder(count: number): Promise<boolean> {
    if (this.from === 0) return false;
    // Reading on doesn't get in the way of who goes elsewhere.
    await (this.moving ?? this.move(async () => [await this.olderBound(this.from, count), this.to]));
    return true;
  }

  /** Goes no further than nothing is missing; answers whether it has grown. */
  async showNewer(count: number): Promise<boolean> {
    while (this.moving) await this.moving;
    const before = this.to;
    if (!this.isAtNewest) {
      await this.move(async () => [
        this.from,
        Math.min(await this.newerBound(this.to, count), await this.newerEnd(this.to)),
      ]);
    }
    return this.to > before;
  }

  /** Shows a stored item with what surrounds it, up to where something newer is missing, if that is still wanted. */
  async showAround(item: T, count: number, isWanted = () => true): Promise<void> {
    if (isNeverSent(item)) return this.showNewest(count);
    const time = this.timeOf(item);
    await this.move(async () => {
      const from = await this.olderBound(time, count);
      const to = Math.min(await this.newerBound(time, count), await this.newerEnd(time));
      if (!isWanted()) return [this.from, this.to];
      const isNear = to === Infinity && this.isAtNewest;
      return [isNear ? Math.min(from, this.from) : from, to];
    });
  }

  close() {
    this.turn++;
    this.subscription?.unsubscribe();
    this.owner?.unsubscribe();
  }

  /** Nothing when it isn't stored, or belongs elsewhere. */
  async find(target: Target): Promise<T | undefined> {
    const [column, value] = 'id' in target ? ['id', target.id] : [this.kind.serverId, target.serverId];
    const [found] = await this.database
      .get<T>(this.kind.table)
      .query(Q.where(column, value), ...this.conditions)
      .fetch();
    return found;
  }

  /** The record ids of all stored items whose text holds this one, the newest first; none of a deleted one. */
  async search(text: string): Promise<string[]> {
    const {table, time, partOf} = this.kind;
    const wanted = text.trim();
    if (!wanted) return [];
    // Stored texts may have "&amp;" where "&" is read: those are looked through here.
    const rows = await this.raw(
      `select "${table}"."id", iif("componentBody" like '%&%;%', "componentBody", null) as "encoded"
        from "${table}" join "${tableNames.Components}" as "part" on "part"."${partOf}" = "${table}"."id"
        where ${this.condition} and coalesce("state", '') <> 'recalled' and "componentType" = 'text'
          and ("componentBody" ${CONTAINS} or "componentBody" like '%&%;%')
        order by "${time}" desc`,
      [containing(wanted)],
    );
    const hits = rows.filter(({encoded}) => !encoded || isFoundIn(wanted, encoded));
    return [...new Set(hits.map(({id}) => id))];
  }

  private move(bounds: () => Promise<[from: number, to: number]>): Promise<void> {
    const moving = this.moveTo(bounds).finally(() => {
      if (this.moving === moving) this.moving = undefined;
    });
    return (this.moving = moving);
  }
  private async moveTo(bounds: () => Promise<[from: number, to: number]>) {
    const turn = ++this.turn;
    if (!this.owner) await this.followStretches();
    const [from, to] = await bounds();
    if (turn !== this.turn) return;
    const isFirst = !this.subscription;
    if (!isFirst && from === this.from && to === this.to) return;
    this.from = from;
    this.to = to;
    await new Promise<void>(resolve => this.watch(resolve));
  }

  private watch(started: () => void) {
    this.subscription?.unsubscribe();
    const {table, time, columns} = this.kind;
    const bounds: Q.Clause[] = [];
    if (this.from > 0) bounds.push(Q.where(time, Q.gte(this.from)));
    if (!this.isAtNewest) bounds.push(Q.where(time, Q.lte(this.to)));
    // Conditions alone: the library then keeps the result up in memory, whatever else is written.
    const follow = (conditions: Q.Clause[]) =>
      this.database
        .get<T>(table)
        .query(...this.conditions, ...conditions)
        .observeWithColumns(columns);
    this.subscription = combineLatest([
      follow(bounds),
      this.isAtNewest ? follow(neverSent()) : of([]),
    ]).subscribe({
      next: ([found, unsent]) => {
        this.items = this.inOrder(found, unsent);
        this.isRead = true;
        this.findGaps();
        this.tell(this.items);
        started();
      },
      error: started,
    });
  }

  /**
   * By the server's time. What waits to be sent has only the phone's, which may be wrong: it stands below all others, in
   * the order written.
   */
  private inOrder(found: T[], unsent: T[]): T[] {
    const byTime = (items: T[]) =>
      [...items].reverse().sort((one, other) => this.timeOf(other) - this.timeOf(one));
    return [...byTime(unsent.filter(isNeverSent)), ...byTime(found.filter(item => !isNeverSent(item)))];
  }

  /** Follows of which times all is stored. */
  private followStretches(): Promise<void> {
    const {table, column, value} = this.kind.owner;
    return new Promise(resolve => {
      this.owner = this.database
        .get<Boards | Posts>(table)
        .query(Q.where(column, value))
        .observeWithColumns(['stretches', ...(table === tableNames.Boards ? ['boardState'] : [])])
        .subscribe({
          next: ([record]) => {
            this.record = record;
            this.stretches = readStretches(record?.stretches);
            this.isUnknownToServer = !!record && isDraft(record as Boards);
            this.findGaps();
            resolve();
            // The items that were stored together with them are heard of a moment later, and told with what is new here.
            const {items} = this;
            setTimeout(() => this.isRead && items === this.items && this.tell(items));
          },
          error: () => resolve(),
        });
    });
  }

  private findGaps() {
    const {stretches} = this;
    const sent = this.items.filter(isFromServer);
    const isOpen = (item: T, index: number) => {
      const older = sent[index + 1];
      return !!older && !areJoined(stretches, this.timeOf(older), this.timeOf(item));
    };
    this.gaps = new Set(sent.filter(isOpen).map(({id}) => id));
    const oldest = sent.at(-1);
    this.isComplete =
      this.isUnknownToServer || areJoined(stretches, BEGINNING, oldest ? this.timeOf(oldest) : BEGINNING);
  }

  /** The time of the item that many places before a time; 0 when the stored ones end sooner. */
  private olderBound = (time: number, count: number) => this.bound('<', time, 'desc', count, 0);
  private newerBound = (time: number, count: number) => this.bound('>', time, 'asc', count, Infinity);

  private async bound(side: '<' | '>', time: number, order: 'asc' | 'desc', count: number, end: number) {
    const {table, time: column} = this.kind;
    const isOpen = time === Infinity;
    const [row] = await this.raw(
      `select "${column}" as "time" from "${table}"
        where ${this.condition} ${isOpen ? '' : `and "${column}" ${side} ?`}
        order by "${column}" ${order} limit 1 offset ?`,
      isOpen ? [count - 1] : [time, count - 1],
    );
    return row ? Number(row.time) : end;
  }

  private get condition() {
    return Object.entries(this.kind.where)
      .map(([column, values]) => `"${column}" in (${values.map(() => '?').join()})`)
      .join(' and ');
  }
  private raw = (sql: string, more: (string | number)[]): Promise<any[]> =>
    this.database
      .get(this.kind.table)
      .query(Q.unsafeSqlQuery(sql, [...Object.values(this.kind.where).flat(), ...more]))
      .unsafeFetchRaw();
}
