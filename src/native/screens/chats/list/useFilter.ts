import {useEffect, useState} from 'react';
import {Q} from '@nozbe/watermelondb';
import {databaseManager, tableNames, type QueryItems} from '@/database';
import {nothing} from '@/lib/empty';

/**
 * Returns the stored filter with this id. Returns undefined until the first sync has stored the filters. When
 * `id` changes, returns the previous filter until the new one has been read.
 */
export function useFilter(id: string): QueryItems | undefined {
  const [filter, setFilter] = useState<QueryItems>();
  useEffect(() => {
    const subscription = databaseManager.active
      ?.get<QueryItems>(tableNames.QueryItems)
      .query(Q.where('id', id))
      .observe()
      .subscribe({next: ([found]) => found && setFilter(found), error: nothing});
    return () => subscription?.unsubscribe();
  }, [id]);
  return filter;
}
