import type {Model} from '@nozbe/watermelondb';
import type {ItemWindow} from './ItemWindow';

export interface BoardRow {
  /** Survives the sending of what the row shows. */
  id: string;
}

/** The stored items of a board and the rows made of them. */
export interface RowSource<Row extends BoardRow> {
  readonly window: ItemWindow<Model>;
  /** They may not be drawn yet. */
  readonly rows: readonly Row[];
  /** The ids of those above which something is missing: the window may know of a page before its rows are made. */
  readonly gaps: ReadonlySet<string>;
  /** Whether the rows tell of all that the window holds now. */
  readonly isSettled: boolean;
  /** Resolves when they do; a moment later there may be more. */
  settled(): Promise<void>;
}
