import type {AppSchema} from '@nozbe/watermelondb';
import {encodeMigrationSteps, encodeSchema} from '@nozbe/watermelondb/adapters/sqlite/encodeSchema';
import type {MigrationStep, SchemaMigrations} from '@nozbe/watermelondb/Schema/migrations';
import {stepsForMigration} from '@nozbe/watermelondb/Schema/migrations/stepsForMigration';
import {isDamaged, type MaybePromise, type Row, type SqliteFile} from '@/platform/sqliteFile';
import {andThen, orElse} from './andThen';
import type {ReadRows} from './readDamaged';

export interface Shape {
  schema: AppSchema;
  migrations: SchemaMigrations;
  /**
   * Indexes in addition to those of the schema, as '"Table" ("column", …)'. Each start of the app creates
   * those that are missing.
   */
  indexes?: string[];
  /** Returns the rows, by table, that are copied from a damaged file to the new one. */
  rowsToSave?: (read: ReadRows) => Promise<Map<string, Row[]>>;
}

/**
 * Creates or updates the tables and indexes of a file. If no migration fits, only missing tables and columns
 * are added. The rows stay, because they may hold unsent messages.
 */
export function setUpSchema(file: SqliteFile, {schema, migrations, indexes = []}: Shape): MaybePromise<void> {
  return andThen(setUpTables(file, schema, migrations), () => {
    if (!indexes.length) return;
    const sql = indexes.map(on => `create index if not exists "by_${on.replace(/\W+/g, '_')}" on ${on};`);
    return orElse(
      () => file.script(sql.join('')),
      failure => {
        // A full disk is no reason to fail: without the indexes, reading is only slower.
        if (isDamaged(failure)) throw failure;
      },
    );
  });
}

function setUpTables(file: SqliteFile, schema: AppSchema, migrations: SchemaMigrations): MaybePromise<void> {
  return andThen(file.query('pragma user_version', []), ([row]) => {
    const version = Number(row.user_version);
    const reach = (sql: string) => file.script(`${sql};pragma user_version = ${schema.version}`);
    if (version === schema.version) return;
    if (version === 0) return reach(encodeSchema(schema));
    const steps =
      version < schema.version &&
      stepsForMigration({migrations, fromVersion: version, toVersion: schema.version});
    if (steps) return reach(encodeMigrationSteps(steps));
    return andThen(missingSteps(file, schema), missing => {
      const sql = encodeMigrationSteps(missing);
      // A file from a newer version of the app keeps its version number. Otherwise, the newer app would
      // migrate it again.
      if (version < schema.version) return reach(sql);
      if (sql) return file.script(sql);
    });
  });
}

/** Returns migration steps that create the missing tables and columns. */
function missingSteps(file: SqliteFile, schema: AppSchema): MaybePromise<MigrationStep[]> {
  const columns = `select t.name as "table", c.name as "column"
    from sqlite_master t, pragma_table_info(t.name) c where t.type = 'table'`;
  return andThen(file.query(columns, []), (rows: Row[]) => {
    const tables = new Set(rows.map(row => row.table));
    const present = new Set(rows.map(row => `${row.table}.${row.column}`));
    return Object.values(schema.tables).flatMap((table): MigrationStep[] => {
      if (!tables.has(table.name)) return [{type: 'create_table', schema: table}];
      const missing = table.columnArray.filter(({name}) => !present.has(`${table.name}.${name}`));
      return missing.length ? [{type: 'add_columns', table: table.name, columns: missing}] : [];
    });
  });
}
