import {useEffect, useMemo, useState} from 'react';
import {Q, type Model} from '@nozbe/watermelondb';
import {databaseManager} from '@/database';
import {emptyArray} from '@/lib/empty';

/**
 * Returns records of the local database. They update when a record is added or deleted, or when one of
 * `columns` changes. `conditions` must be the same object on every render. If it is undefined, the result is
 * empty.
 */
export function useStoredRecords<T extends Model>(
  table: string,
  conditions: Q.Clause[] | undefined,
  columns: readonly string[],
): T[] {
  // A changed record is still the same object, but it comes in a new array. So the component renders again.
  const [found, setFound] = useState<T[]>(emptyArray);
  const watched = columns.join();

  useEffect(() => {
    setFound(emptyArray);
    if (!conditions) return;
    const subscription = databaseManager.active
      ?.get<T>(table)
      .query(conditions)
      .observeWithColumns(watched.split(','))
      .subscribe({next: setFound, error: () => setFound(emptyArray)});
    return () => subscription?.unsubscribe();
  }, [table, conditions, watched]);

  return found;
}

/** Returns the record with this id, or undefined while the database has none. */
export function useStoredRecord<T extends Model>(
  table: string,
  id: string | undefined,
  columns: readonly string[],
): T | undefined {
  const conditions = useMemo(() => (id ? [Q.where('id', id)] : undefined), [id]);
  return useStoredRecords<T>(table, conditions, columns)[0];
}
