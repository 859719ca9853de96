import type {Model} from '@nozbe/watermelondb';
import type {ItemWindow} from './ItemWindow';

export interface BoardRow {
  /** Stays the same when a new message, post or comment gets its id from the server. */
  id: string;
}

/** Makes the rows of a list from the stored items. */
export interface RowSource<Row extends BoardRow> {
  readonly window: ItemWindow<Model>;
  /** The newest first. The list may not have rendered them yet. */
  readonly rows: readonly Row[];
  /**
   * The ids of the rows with a gap above them. They can be out of date for a moment, because `window` knows
   * about new gaps before the rows are updated.
   */
  readonly gaps: ReadonlySet<string>;
  /** Whether the newest stored item is among the rows. */
  readonly isAtNewest: boolean;
  /** Whether the rows show all items that `window` contains now. */
  readonly isSettled: boolean;
  /**
   * Resolves when `isSettled` becomes true. The caller must check it again, because more items may have come.
   */
  settled(): Promise<void>;
}
