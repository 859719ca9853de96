import {tableSchema, type ColumnType} from '@nozbe/watermelondb';

type Kind = ColumnType | 'date' | 'json';
type ColumnSpec = `${Kind}${'' | ' indexed'}${'' | ' optional'}`;
const STORED_AS: Partial<Record<string, ColumnType>> = {date: 'number', json: 'string'};

/** A table's columns in their order: what they hold, then whether the column is indexed and may hold null. */
export type Columns = Record<string, ColumnSpec>;

/** The columns that hold what servers say under the same names. */
export interface Fields {
  plain: string[];
  json?: string[];
  times?: string[];
}

function fieldsOf(told: Columns): Required<Fields> {
  const of = (isKind: (kind: string) => boolean) =>
    Object.keys(told).filter(column => isKind(told[column].split(' ')[0]));
  return {
    plain: of(kind => !STORED_AS[kind]),
    json: of(kind => kind === 'json'),
    times: of(kind => kind === 'date'),
  };
}

/** First the columns that servers tell, then those that are made here. */
export const table = (name: string, told: Columns, own: Columns = {}) => ({
  ...tableSchema({
    name,
    columns: Object.entries({...told, ...own}).map(([column, spec]) => {
      const [kind, ...flags] = spec.split(' ');
      return {
        name: column,
        type: STORED_AS[kind] ?? (kind as ColumnType),
        ...(flags.includes('indexed') && {isIndexed: true}),
        ...(flags.includes('optional') && {isOptional: true}),
      };
    }),
  }),
  fields: fieldsOf(told),
});

export const hasMany = (foreignKey: string) => ({type: 'has_many', foreignKey}) as const;
export const belongsTo = (key: string) => ({type: 'belongs_to', key}) as const;

/** JSON columns hold values as they come. */
export const sanitizer = <T>(value: T): T => value;
