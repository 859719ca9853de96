import {AppState} from 'react-native';
import {Timers} from '@/components/Timers';
import type {Boards} from '@/database';
import {missedAt} from '@/database/operations';
import {threadActions} from '@/store/actions/threadList';
import {PresenceSocket} from '@/store/presence/PresenceSocket';
import {dispatch, getState} from '@/store/storeRef';

export interface AttentionHost {
  /** Whether the screen is the one in front. */
  isFocused: () => boolean;
  board: () => Boards | undefined;
  /** The server's id of the last message or post. */
  lastItemId: (board: Boards) => Promise<string | undefined>;
  /** Whether the newest item has been on screen, and nothing before it was left out, of that many unread ones. */
  hasSeenAll: (unreadCount: number) => boolean;
  markRead: (boardId: string, lastItemId: string) => void;
}

/** Who goes on sooner than that was on the way back to somewhere else, and has read nothing. */
const PASSING_MS = 1000;

/** Tells the app and the server which chat or room the user is looking at. */
export class BoardAttention {
  private timers = new Timers<'passing'>();
  private isPassing = false;
  /** What has been read, or is being told to the server as read. */
  private seen?: string;

  constructor(private readonly host: AttentionHost) {}

  isOnScreen = () => this.host.isFocused() && AppState.currentState !== 'background';

  /** The board is on screen again: after another app, or after another screen, from which the user may go on back. */
  returned = (mayPass: boolean) => {
    if (!this.host.board() || !this.isOnScreen()) return;
    this.recordAsActive();
    this.seen = undefined;
    this.isPassing = mayPass;
    if (mayPass) {
      this.timers.after(PASSING_MS, 'passing', () => {
        this.isPassing = false;
        void this.markBoardAsSeen();
      });
    }
    void this.markBoardAsSeen();
  };

  /** For the board on screen no notifications are shown. */
  recordAsActive = () => {
    const boardId = this.host.board()?._id;
    const {activeBoardId} = getState().messageThreadList;
    if (boardId && boardId !== activeBoardId && this.isOnScreen()) {
      dispatch(threadActions.setActiveBoard({boardId}));
    }
  };

  /** Another board may have come on screen before this one goes. */
  left() {
    this.timers.stop('passing');
    this.isPassing = false;
    this.seen = undefined;
    const {activeBoardId} = getState().messageThreadList;
    if (activeBoardId === this.host.board()?._id) dispatch(threadActions.setActiveBoard({boardId: ''}));
  }

  markBoardAsSeen = async () => {
    const board = this.host.board();
    if (!board?._id || !this.isOnScreen()) return;
    PresenceSocket.sendDataToSocket('typingSubscribe', [board._id]);
    if (this.isPassing) return;
    const lastItemId = await this.host.lastItemId(board);
    if (!lastItemId) return;
    // What was read before is unread once more because the user has marked it so, and stays that until they return. Only
    // an answer of the server's may have been made before it heard of the reading.
    const news = `${lastItemId} ${missedAt(board)}`;
    if (!(board.unreadCount > 0)) this.seen = news;
    if (news === this.seen || !this.host.hasSeenAll(board.unreadCount)) return;
    this.seen = news;
    this.host.markRead(board._id, lastItemId);
  };
}
