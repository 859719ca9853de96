import type {QueryItems} from '@/database';
import {threadActions} from '@/store/actions/chats';
import {dispatch, getState} from '@/store/storeRef';

const PAGE = 40;
/** A list with fewer rows may have no end to scroll to. */
export const SCREENFUL = 10;

/** How the server is asked for the boards of a filter. */
const QUERY_PARAMETERS: Record<string, string> = {
  everything: 'type=message',
  discussion: 'type=discussion',
  chats: 'type=chat',
  starred: 'type=message&star=true',
  muted: 'type=message&muted=true',
  unread: 'type=message&unread=true',
};

/** Fetches the boards of a filter from there on, unless a page is on its way already. */
export function loadMoreBoards({id}: QueryItems, offset: number) {
  if (getState().messageThreadList.messageThreadListLoading) return;
  const queryParam = QUERY_PARAMETERS[id];
  dispatch(threadActions.getThreadList({queryParam, boardKey: id, limit: PAGE, offset}));
}

/** Tells whether a list that is too short to be scrolled needs a further page. */
export class FilterPages {
  /** Where the server's list was known to when a page was last asked for. */
  private askedFrom = Infinity;

  asked({lastBoardSortTime}: QueryItems) {
    this.askedFrom = +lastBoardSortTime;
  }

  /**
   * Whether the last page has brought the filter further. The list may have let nothing of it through; after a page that
   * failed or was empty the next one would be the same.
   */
  canGoOn = ({moreAvailable, lastBoardSortTime}: QueryItems) =>
    moreAvailable && +lastBoardSortTime < this.askedFrom;
}
