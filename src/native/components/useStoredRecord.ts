import {useEffect, useState} from 'react';
import {Q, type Model} from '@nozbe/watermelondb';
import {databaseManager} from '@/database';
import {emptyArray} from '@/lib/actionTypes';

/**
 * A record by its id, read anew when one of the named columns changes; nothing while there is none.
 * It may arrive later: the record of the unread counts is written after the first sync.
 */
export function useStoredRecord<T extends Model>(table: string, id: string | undefined, columns: string[]) {
  // A record stays the same object when it changes, the list around it doesn't.
  const [found, setFound] = useState<T[]>(emptyArray);
  const watched = columns.join();

  useEffect(() => {
    setFound(emptyArray);
    if (!id) return;
    const subscription = databaseManager.active
      ?.get<T>(table)
      .query(Q.where('id', id))
      .observeWithColumns(watched.split(','))
      .subscribe({next: setFound, error: () => setFound(emptyArray)});
    return () => subscription?.unsubscribe();
  }, [table, id, watched]);

  return found[0] as T | undefined;
}
