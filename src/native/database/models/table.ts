import {tableSchema, type ColumnType} from '@nozbe/watermelondb';

type Kind = ColumnType | 'date' | 'json';
type ColumnSpec = `${Kind}${'' | ' indexed'}${'' | ' optional'}`;
const STORED_AS: Partial<Record<string, ColumnType>> = {date: 'number', json: 'string'};

/** The columns of a table in order, each with its type, and whether it is indexed and may hold null. */
export type Columns = Record<string, ColumnSpec>;

/** The columns that the server sends under the same names, grouped by how they are stored. */
export interface ServerColumns {
  plain: string[];
  json?: string[];
  times?: string[];
}

function fieldsOf(fromServer: Columns): Required<ServerColumns> {
  const of = (isKind: (kind: string) => boolean) =>
    Object.keys(fromServer).filter(column => isKind(fromServer[column].split(' ')[0]));
  return {
    plain: of(kind => !STORED_AS[kind]),
    json: of(kind => kind === 'json'),
    times: of(kind => kind === 'date'),
  };
}

/**
 * Defines a table. `fromServer` holds the columns that the server sends, and `fromApp` those that the app
 * fills itself.
 */
export const table = (name: string, fromServer: Columns, fromApp: Columns = {}) => ({
  ...tableSchema({
    name,
    columns: Object.entries({...fromServer, ...fromApp}).map(([column, spec]) => {
      const [kind, ...flags] = spec.split(' ');
      return {
        name: column,
        type: STORED_AS[kind] ?? (kind as ColumnType),
        ...(flags.includes('indexed') && {isIndexed: true}),
        ...(flags.includes('optional') && {isOptional: true}),
      };
    }),
  }),
  fields: fieldsOf(fromServer),
});

export const hasMany = (foreignKey: string) => ({type: 'has_many', foreignKey}) as const;
export const belongsTo = (key: string) => ({type: 'belongs_to', key}) as const;

/** For `@json` columns whose values need no check: returns them unchanged. */
export const sanitizer = <T>(value: T): T => value;
