import {useEffect, useState} from 'react';
import {Q} from '@nozbe/watermelondb';
import {databaseManager, tableNames, type QueryItems} from '@/database';
import {nothing} from '@/lib/empty';

/**
 * Returns the filter with this id. Until it is found, returns the previous filter. The first sync stores all
 * filters.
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
