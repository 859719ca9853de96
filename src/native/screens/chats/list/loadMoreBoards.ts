import type {QueryItems} from '@/database';
import {threadActions} from '@/store/actions/threadList';
import {dispatch, getState} from '@/store/storeRef';

const PAGE = 40;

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
