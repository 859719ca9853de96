import {deleteDatabaseSync, openDatabaseSync, type SQLiteDatabase, type SQLiteStatement} from 'expo-sqlite';
import {isIOS} from './flags';
import {databaseKey} from './secureStore';
import type {SqliteFile} from './sqliteFile';

/** Opens the encrypted file of that name; a name may begin with a directory. */
export function openSqlite(name: string): SqliteFile {
  const cut = name.lastIndexOf('/') + 1;
  const place = [name.slice(cut), name.slice(0, cut) || undefined] as const;
  const key = databaseKey();
  try {
    return sqliteFile(unlock(place, key));
  } catch (failure) {
    // A file restored from another phone's backup came without its key: nobody can read it again.
    if (!/not a database/i.test(String(failure))) throw failure;
    deleteDatabaseSync(...place);
    return sqliteFile(unlock(place, key));
  }
}

function unlock([file, directory]: readonly [string, string | undefined], key: string): SQLiteDatabase {
  const database = openDatabaseSync(file, {}, directory);
  try {
    database.execSync(`pragma key = "x'${key}'"`);
    // iOS ends an app that is suspended with a locked file in the shared directory, unless it can
    // tell by the first bytes that the file is SQLite's.
    if (isIOS) database.execSync('pragma cipher_plaintext_header_size = 32');
    database.execSync('pragma journal_mode = wal; pragma synchronous = normal');
    database.getFirstSync('select count(*) from sqlite_master');
    return database;
  } catch (failure) {
    database.closeSync();
    throw failure;
  }
}

const sqliteFile = (database: SQLiteDatabase): SqliteFile => ({
  query: (sql, values) => database.getAllSync(sql, values as (string | number | boolean | null)[]),

  batch(steps) {
    const statements = new Map<string, SQLiteStatement>();
    try {
      database.withTransactionSync(() => {
        for (const [sql, runs] of steps) {
          const statement = statements.get(sql) ?? database.prepareSync(sql);
          statements.set(sql, statement);
          for (const values of runs) statement.executeSync(values as (string | number | boolean | null)[]);
        }
      });
    } finally {
      statements.forEach(statement => statement.finalizeSync());
    }
  },

  script: sql => database.withTransactionSync(() => database.execSync(sql)),
});
