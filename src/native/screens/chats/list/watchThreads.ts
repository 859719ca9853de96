import type {Database, Model, Query} from '@nozbe/watermelondb';
import {merge, type Subscription} from 'rxjs';
import {tableNames, type Boards, type QueryItems} from '@/database';
import {logFailure} from '@/database/logFailure';
import {keepSame} from '@/components/message/keepSame';
import {readSurroundings} from './readSurroundings';
import {threadQuery, type Segment} from './threadQuery';
import {threadRow, type Surroundings, type ThreadRow} from './threadRow';

/** A board and the plain values of its row, which stay the same object until one of them differs. */
export interface Thread<Row = ThreadRow> {
  board: Boards;
  row: Row;
}

/** A list of boards. */
export interface ThreadSource<Row> {
  /** The first boards of the list, in its order. */
  query: (database: Database, limit: number) => Query<Boards>;
  row: (board: Boards, around: Surroundings) => Row;
  /** The types of board whose rows tell of all members; otherwise group chats alone. */
  membersOf?: string[];
}

/** The chats and rooms of a filter, newest first. */
export const threadsOf = (filter: QueryItems, segment: Segment): ThreadSource<ThreadRow> => ({
  query: (database, limit) => threadQuery(database, filter, segment, limit),
  row: threadRow,
});

const PAGE = 40;

/** The tables that rows are made from, and the columns by which a new record belongs to a row. */
const SOURCES: [table: string, owners: string[]][] = [
  [tableNames.Boards, []],
  [tableNames.Activities, []],
  [tableNames.Messages, ['board_id']],
  [tableNames.Posts, ['board_id']],
  [tableNames.Components, ['message_id', 'post_id']],
  [tableNames.BoardMembers, ['member_board_id', 'recent_member_board_id']],
  [tableNames.Members, []],
  [tableNames.Contacts, []],
  [tableNames.QueryItems, []],
];
/** Changes of these may bring another board, or another order. */
const ORDERING = [tableNames.Boards, tableNames.QueryItems] as string[];

/**
 * Follows the first chats and rooms of a list. After a change it reads the list's order and the boards concerned,
 * nothing else: the work doesn't grow with what is stored.
 */
export class ThreadWatch<Row extends object = ThreadRow> {
  private limit = PAGE;
  private threads?: Thread<Row>[];
  private known = new Map<string, Thread<Row> & {sources: string[]}>();
  /** Ids of changed records, and of the boards whose rows must be made anew for them. */
  private changed = new Set<string>();
  private stale = new Set<string>();
  private isOrderStale = true;
  private isOrderHeld = false;
  private reading?: Promise<void>;
  private changes: Subscription;
  private isStopped = false;

  constructor(
    private database: Database,
    private source: ThreadSource<Row>,
    private tell: (threads: Thread<Row>[]) => void,
  ) {
    this.changes = merge(...SOURCES.map(([table]) => database.get(table).changes)).subscribe(records => {
      for (const {record} of records) this.note(record);
      this.read();
    });
    this.read();
  }

  stop() {
    this.isStopped = true;
    this.changes.unsubscribe();
  }

  /** Makes the list longer when the row at this place is near its end; more may be stored than is shown. */
  reached(index: number) {
    const {length = 0} = this.threads ?? {};
    if (length >= this.limit && index > length - PAGE / 2) this.makeRoom();
  }

  /** Lets the list take up what a further page of the server's brings. */
  makeRoom() {
    this.limit = (this.threads?.length ?? 0) + PAGE;
    this.isOrderStale = true;
    this.read();
  }

  /** Makes every row anew: texts such as "Yesterday" depend on the day. */
  refresh() {
    this.stale = new Set(this.known.keys());
    this.isOrderStale = true;
    this.read();
  }

  /** Until it is released rows keep their places, and what is new stands below them. */
  holdOrder() {
    this.isOrderHeld = true;
  }
  releaseOrder() {
    if (!this.isOrderHeld) return;
    this.isOrderHeld = false;
    this.isOrderStale = true;
    this.read();
  }

  private note(record: Model) {
    const [, owners] = SOURCES.find(([table]) => table === record.table)!;
    const raw = record._raw as unknown as Record<string, string>;
    for (const id of [record.id, ...owners.map(column => raw[column])]) if (id) this.changed.add(id);
    if (ORDERING.includes(record.table)) this.isOrderStale = true;
  }

  /** One reading at a time; what changes meanwhile is read after it. A write tells of its tables one by one. */
  private read() {
    this.reading ??= Promise.resolve()
      .then(() => this.readChanges())
      .catch(logFailure('reading the list of chats'))
      .finally(() => {
        this.reading = undefined;
        if (this.isOrderStale || this.changed.size) this.read();
      });
  }

  private async readChanges() {
    const {changed, known, stale, isOrderStale} = this;
    this.changed = new Set();
    this.isOrderStale = false;
    if (this.isStopped) return;
    if (changed.size) {
      for (const [id, {sources}] of known) if (sources.some(source => changed.has(source))) stale.add(id);
    }
    const shown = this.threads?.map(({board}) => board);
    const inOrder =
      isOrderStale || !shown ? await this.source.query(this.database, this.limit).fetch() : shown;
    const boards = shown && this.isOrderHeld ? [...new Set([...shown, ...inOrder])] : inOrder;
    const missing = boards.filter(({id}) => !known.has(id) || stale.has(id));
    const read = await readSurroundings(this.database, missing, this.source.membersOf);
    for (const board of missing) {
      const {sources, ...around} = read.get(board.id)!;
      known.set(board.id, {
        board,
        row: keepSame(known.get(board.id)?.row, this.source.row(board, around)),
        sources,
      });
      stale.delete(board.id);
    }
    this.show(boards.map(({id}) => known.get(id)!));
  }

  private show(threads: Thread<Row>[]) {
    const shown = this.threads;
    const isSame = shown?.length === threads.length && threads.every(({row}, at) => row === shown[at].row);
    if (this.isStopped || isSame) return;
    this.threads = threads;
    this.tell(threads);
  }
}
