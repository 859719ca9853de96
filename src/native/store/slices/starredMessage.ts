import {starredMessageActionTypes as types} from '../actions/starredMessage';
import {createReducer, keepPayload} from '../reducer';

export type StarredMessageState = {
  /** A page of starred chats, as the server returned it. */
  starredThread?: {threads?: {threadId: string | number; [field: string]: any}[]};
};

export const starredMessage = createReducer<StarredMessageState>(() => ({}), {
  [types.STARRED_MESSAGE_LIST_SUCCESSFUL]: keepPayload('starredThread'),
  [types.MUTE_UNMUTE_THREAD_SUCCESSFUL]: (state, {payload}) => {
    const {starredThread} = state;
    if (!starredThread?.threads) return state;
    // The id comes as a number here and as its text there.
    const threads = starredThread.threads.map(thread =>
      String(thread.threadId) === String(payload.threadId) ? {...thread, ...payload} : thread,
    );
    return {...state, starredThread: {...starredThread, threads}};
  },
});
