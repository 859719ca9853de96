import {useEffect, useMemo, useState} from 'react';
import {Q, type Model} from '@nozbe/watermelondb';
import {databaseManager} from '@/database';
import {emptyArray} from '@/lib/empty';

/**
 * Stored records, read anew when one comes or goes or when one of the named columns changes. The conditions
 * must remain the same object from one drawing to the next; without any, nothing is read.
 */
export function useStoredRecords<T extends Model>(
  table: string,
  conditions: Q.Clause[] | undefined,
  columns: readonly string[],
): T[] {
  // A record stays the same object when it changes, the list around it doesn't.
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

/** A record by its id; nothing while there is none. It may arrive later, as the unread counts do. */
export function useStoredRecord<T extends Model>(
  table: string,
  id: string | undefined,
  columns: readonly string[],
): T | undefined {
  const conditions = useMemo(() => (id ? [Q.where('id', id)] : undefined), [id]);
  return useStoredRecords<T>(table, conditions, columns)[0];
}
