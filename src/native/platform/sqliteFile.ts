export type MaybePromise<T> = T | Promise<T>;
export type SqlValue = string | number | boolean | null | undefined;
export type Row = Record<string, SqlValue>;
/** An SQL statement, and the values for each time that it runs. */
export type Step = [sql: string, runs: SqlValue[][]];

/** An open SQLite file. On phones all calls are synchronous, in the browser they return promises. */
export interface SqliteFile {
  query(sql: string, values: SqlValue[]): MaybePromise<Row[]>;
  /** Runs several queries without a write between them. Only needed where calls are asynchronous. */
  reading?<T>(work: (query: SqliteFile['query']) => MaybePromise<T>): Promise<T>;
  /** Runs all steps in one transaction. */
  batch(steps: Iterable<Step>): MaybePromise<void>;
  /** Runs several statements, separated by ";", in one transaction. */
  script(sql: string): MaybePromise<void>;
  /**
   * Opens a new connection. The old one fails for all queries after SQLite has read a damaged page of an
   * encrypted file.
   */
  reconnect?(): MaybePromise<void>;
  /** Closes and deletes the file. This works even if nothing can be written any more. */
  remove(): MaybePromise<void>;
}

/** Whether an error means that the file is damaged. "malformed" alone may also refer to an invalid text. */
export const isDamaged = (failure: unknown) =>
  /file is not a database|disk image is malformed|malformed database schema/.test(
    String((failure as Error | undefined)?.message),
  );
