import BetterSqlite from 'better-sqlite3';
import type {SqliteFile, SqlValue} from '@/platform/sqliteFile';

const bindable = (values: SqlValue[]) =>
  values.map(value => (typeof value === 'boolean' ? Number(value) : (value ?? null)));

/** Replaces the phone's SQLite in unit tests. Each call opens a new database in memory. */
export const openSqlite = (_name: string): SqliteFile => fileOf(new BetterSqlite(':memory:'));

export function fileOf(database: BetterSqlite.Database): SqliteFile {
  return {
    remove: () => void database.close(),
    query: (sql, values) => database.prepare<unknown[], any>(sql).all(...bindable(values)),
    batch: database.transaction(steps => {
      for (const [sql, runs] of steps) {
        const statement = database.prepare(sql);
        for (const values of runs) statement.run(...bindable(values));
      }
    }),
    script: database.transaction(sql => void database.exec(sql)),
  };
}
