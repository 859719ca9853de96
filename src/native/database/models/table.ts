import {tableSchema, type ColumnType} from '@nozbe/watermelondb';

type ColumnSpec = `${ColumnType | 'date'}${'' | ' indexed'}${'' | ' optional'}`;

/** A table's columns in their order: the type, then whether it is indexed and may hold null. */
export type Columns = Record<string, ColumnSpec>;

export const table = (name: string, columns: Columns) =>
  tableSchema({
    name,
    columns: Object.entries(columns).map(([column, spec]) => {
      const [type, ...flags] = spec.split(' ');
      return {
        name: column,
        type: (type === 'date' ? 'number' : type) as ColumnType,
        ...(flags.includes('indexed') && {isIndexed: true}),
        ...(flags.includes('optional') && {isOptional: true}),
      };
    }),
  });

export const hasMany = (foreignKey: string) => ({type: 'has_many', foreignKey}) as const;
export const belongsTo = (key: string) => ({type: 'belongs_to', key}) as const;

/** JSON columns hold values as they come. */
export const sanitizer = <T>(value: T): T => value;
