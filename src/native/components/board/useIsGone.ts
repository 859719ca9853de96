import {Q} from '@nozbe/watermelondb';
import {databaseManager, ResourceState, tableNames, type Boards} from '@/database';
import {useIsInFront} from '../useIsInFront';
import {useObserved} from '../useObserved';

/**
 * Whether the chat or room with this record id was deleted. It may still be stored, but only for the user's
 * unsent messages.
 *
 * Returns false while the screen isn't in front. Otherwise, after the user has deleted the chat or room, its
 * details would say that it isn't available while they slide out.
 */
export function useIsGone(id: string): boolean {
  const isInFront = useIsInFront();
  const present = useObserved(
    () =>
      databaseManager.active
        .get<Boards>(tableNames.Boards)
        .query(Q.where('id', id), Q.where('boardState', Q.notEq(ResourceState.DELETED)))
        .observe(),
    [id],
  );
  return isInFront && present?.length === 0; // undefined until the database has been read
}
