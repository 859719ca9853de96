import {useEffect, useState} from 'react';
import {Q} from '@nozbe/watermelondb';
import {databaseManager, tableNames, type QueryItems} from '@/database';
import {nothing} from '@/lib/empty';

/** The filter with this id. Until it is found the previous one stays in force; the first sync brings them all. */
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
