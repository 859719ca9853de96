export type MaybePromise<T> = T | Promise<T>;
export type SqlValue = string | number | boolean | null | undefined;
export type Row = Record<string, SqlValue>;
/** A statement and the values of each of its runs. */
export type Step = [sql: string, runs: SqlValue[][]];

/** An open SQLite file. On phones every call is done when it returns; in the browser they give promises. */
export interface SqliteFile {
  query(sql: string, values: SqlValue[]): MaybePromise<Row[]>;
  /** Keeps writes out between several queries, where calls take time. */
  reading?<T>(work: (query: SqliteFile['query']) => MaybePromise<T>): Promise<T>;
  /** Runs the steps in one transaction: all or nothing. */
  batch(steps: Iterable<Step>): MaybePromise<void>;
  /** Runs several statements, parted by ";", in one transaction. */
  script(sql: string): MaybePromise<void>;
  /**
   * Connects anew, where that is needed to go on after a damaged page: an encrypted file that has met one answers nothing
   * more.
   */
  reconnect?(): MaybePromise<void>;
  /** Closes the file and deletes it, which works also where nothing can be written. */
  remove(): MaybePromise<void>;
}

/** Whether SQLite can't read the file any more, whatever it is asked. Other people's texts can be malformed, too. */
export const isDamaged = (failure: unknown) =>
  /file is not a database|disk image is malformed|malformed database schema/.test(
    String((failure as Error | undefined)?.message),
  );
