import type {QueryItems} from '@/database';
import {threadActions} from '@/store/actions/chats';
import {dispatch, getState} from '@/store/storeRef';

const PAGE = 40;
/**
 * A list with fewer rows may not fill the screen. Then the user can't scroll to its end to load the next
 * page.
 */
export const SCREENFUL = 10;

/** The query parameters that request the boards of a filter, by the filter's id. */
const QUERY_PARAMETERS: Record<string, string> = {
  everything: 'type=message',
  discussion: 'type=discussion',
  chats: 'type=chat',
  starred: 'type=message&star=true',
  muted: 'type=message&muted=true',
  unread: 'type=message&unread=true',
};

/** Requests the page of a filter that begins at `offset`, unless a page is already being loaded. */
export function loadMoreBoards({id}: QueryItems, offset: number) {
  if (getState().messageThreadList.messageThreadListLoading) return;
  const queryParam = QUERY_PARAMETERS[id];
  dispatch(threadActions.getThreadList({queryParam, boardKey: id, limit: PAGE, offset}));
}

/** Decides whether a list that is too short to scroll loads another page. */
export class FilterPages {
  /** The value of `lastBoardSortTime` when the last page was requested. */
  private requestedFrom = Infinity;

  pageRequested({lastBoardSortTime}: QueryItems) {
    this.requestedFrom = +lastBoardSortTime;
  }

  /**
   * Whether to load another page. If `lastBoardSortTime` hasn't changed, the last page failed or was empty.
   * Then the next request would have the same result.
   */
  canGoOn = ({moreAvailable, lastBoardSortTime}: QueryItems) =>
    moreAvailable && +lastBoardSortTime < this.requestedFrom;
}
