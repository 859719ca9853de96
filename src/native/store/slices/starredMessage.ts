import {answersTo, type Answers} from '../unused/requests';
import {createReducer} from '../reducer';

/** `starredThread` is one page of the starred chats, as the server has answered it. */
export type StarredMessageState = Answers<'starredMessage'>;

export const starredMessage = createReducer((): StarredMessageState => ({}), {
  ...answersTo('starredMessage'),
  // Not the type of the chats' own task, which ends without the underscore.
  MUTE_UNMUTE_THREAD_SUCCESSFUL_: (state, {payload}) => {
    const threads = state.starredThread?.threads;
    if (!threads) return state;
    const isMeant = ({threadId}: any) => String(threadId) === String(payload.threadId);
    const changed = threads.map((thread: any) => (isMeant(thread) ? {...thread, ...payload} : thread));
    return {...state, starredThread: {...state.starredThread, threads: changed}};
  },
});
