// Types for the functions of WatermelonDB that convert queries and changes to SQL. The library has none for
// them.
declare module '@nozbe/watermelondb/adapters/sqlite/encodeQuery' {
  import type {SerializedQuery} from '@nozbe/watermelondb/Query';
  import type {SqlValue} from '@/platform/sqliteFile';
  export default function encodeQuery(query: SerializedQuery, count?: boolean): [string, SqlValue[]];
}
declare module '@nozbe/watermelondb/adapters/sqlite/encodeBatch' {
  import type {AppSchema} from '@nozbe/watermelondb';
  import type {BatchOperation} from '@nozbe/watermelondb/adapters/type';
  import type {SqlValue} from '@/platform/sqliteFile';
  export default function encodeBatch(
    operations: BatchOperation[],
    schema: AppSchema,
  ): [cache: number, table: string | null, sql: string, runs: SqlValue[][]][];
}
declare module '@nozbe/watermelondb/adapters/sqlite/encodeSchema' {
  import type {AppSchema} from '@nozbe/watermelondb';
  import type {MigrationStep} from '@nozbe/watermelondb/Schema/migrations';
  export function encodeSchema(schema: AppSchema): string;
  export function encodeMigrationSteps(steps: MigrationStep[]): string;
}
