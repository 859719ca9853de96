import {Directory} from 'expo-file-system';
import {
  defaultDatabaseDirectory,
  openDatabaseSync,
  type SQLiteDatabase,
  type SQLiteStatement,
} from 'expo-sqlite';
import {isIOS} from './flags';
import {databaseKey} from './secureStore';
import {isDamaged, type SqliteFile} from './sqliteFile';

/** Opens the encrypted file of that name; a name may begin with a directory. A damaged one makes room for a new one. */
export function openSqlite(name: string): SqliteFile {
  const cut = name.lastIndexOf('/') + 1;
  const file = name.slice(cut);
  const directory = name.slice(0, cut) || undefined;
  const remove = (only?: string) => removeDatabases(directory ?? defaultDatabaseDirectory, only);
  const key = databaseKey(() => remove());
  const open = () => unlock(openDatabaseSync(file, {}, directory), key);
  const database = (() => {
    try {
      return open();
    } catch (failure) {
      if (!isDamaged(failure)) throw failure;
      remove(file);
      return open();
    }
  })();
  return sqliteFile(database, open, () => remove(file));
}

/** All the app's databases are in one folder, each with up to two files beside it. */
function removeDatabases(path: string, only?: string) {
  const folder = new Directory(`file://${encodeURI(path.replace(/^file:\/\//, ''))}`);
  if (!folder.exists) return;
  for (const entry of folder.list()) {
    const [, name] = /^(.*\.db)(-wal|-shm|-journal)?$/.exec(entry.name) ?? [];
    if (name && name === (only ?? name)) entry.delete();
  }
}

function unlock(database: SQLiteDatabase, key: string): SQLiteDatabase {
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

/** For what tidies up after a failure that has been told already. */
function quietly(work: () => void) {
  try {
    work();
  } catch {
    // Nothing is left to do.
  }
}

function sqliteFile(first: SQLiteDatabase, open: () => SQLiteDatabase, remove: () => void): SqliteFile {
  let database = first;
  const close = () => quietly(() => database.closeSync()); // it isn't open where connecting anew has failed

  /** Fails with what went wrong first: on a damaged file the rollback fails, too, and tells less. */
  const transaction = (work: () => void) => {
    let cause: unknown;
    try {
      database.withTransactionSync(() => {
        try {
          work();
        } catch (failure) {
          cause = failure;
          throw failure;
        }
      });
    } catch (failure) {
      throw cause ?? failure;
    }
  };

  return {
    reconnect() {
      close();
      database = open();
    },

    remove() {
      close();
      remove();
    },

    query: (sql, values) => database.getAllSync(sql, values as (string | number | boolean | null)[]),

    batch(steps) {
      const statements = new Map<string, SQLiteStatement>();
      try {
        transaction(() => {
          for (const [sql, runs] of steps) {
            const statement = statements.get(sql) ?? database.prepareSync(sql);
            statements.set(sql, statement);
            for (const values of runs) statement.executeSync(values as (string | number | boolean | null)[]);
          }
        });
      } finally {
        for (const statement of statements.values()) quietly(() => statement.finalizeSync());
      }
    },

    script: sql => transaction(() => database.execSync(sql)),
  };
}
