import {openDatabaseAsync, type SQLiteDatabase, type SQLiteStatement} from 'expo-sqlite';
import type {SqliteFile} from './sqliteFile';

/** Opens the file of that name in the browser's private storage, unencrypted: this build is for development. */
export async function openSqlite(name: string): Promise<SqliteFile> {
  return sqliteFile(await openDatabaseAsync(name));
}

function sqliteFile(database: SQLiteDatabase): SqliteFile {
  // All calls share one connection: none may run between another one's "begin" and "commit".
  let last: Promise<unknown> = Promise.resolve();
  const inTurn = <T>(work: () => Promise<T>): Promise<T> => {
    const mine = last.then(work);
    last = mine.catch(() => undefined);
    return mine;
  };

  return {
    query: (sql, values) =>
      inTurn(() => database.getAllAsync(sql, values as (string | number | boolean | null)[])),

    batch: steps =>
      inTurn(async () => {
        const statements = new Map<string, SQLiteStatement>();
        try {
          await database.withTransactionAsync(async () => {
            // SQLite's worker takes messages in order: sending them all at once saves a wait for each row.
            const runs: Promise<unknown>[] = [];
            for (const [sql, rows] of steps) {
              const statement = statements.get(sql) ?? (await database.prepareAsync(sql));
              statements.set(sql, statement);
              for (const row of rows) {
                runs.push(statement.executeAsync(row as (string | number | boolean | null)[]));
              }
            }
            const failed = (await Promise.allSettled(runs)).find(run => run.status === 'rejected');
            if (failed) throw failed.reason;
          });
        } finally {
          await Promise.all([...statements.values()].map(statement => statement.finalizeAsync()));
        }
      }),

    script: sql => inTurn(() => database.withTransactionAsync(() => database.execAsync(sql))),
  };
}
