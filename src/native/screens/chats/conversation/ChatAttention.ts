import {AppState} from 'react-native';
import type {Boards} from '@/database';
import {PresenceSocket} from '@/store/presence/PresenceSocket';
import {getState} from '@/store/storeRef';
import type {ChatProps} from './chatProps';
import {lastMessageId} from './lastMessageId';

interface Host {
  readonly props: Pick<ChatProps, 'navigation' | 'setActiveBoard' | 'markBoardAsSeen'>;
  readonly state: {board?: Boards};
}

/** Tells the app and the server which chat the user is looking at. */
export class ChatAttention {
  /** The last message that the server is being told of as read. */
  private seen?: string;

  constructor(private readonly host: Host) {}

  private isOnScreen = () => this.host.props.navigation.isFocused() && AppState.currentState !== 'background';

  /** The chat is on screen again, after another screen or another app. */
  returned = () => {
    if (!this.host.state.board || !this.isOnScreen()) return;
    this.recordAsActive();
    this.seen = undefined;
    void this.markBoardAsSeen();
  };

  /** For the chat on screen no notifications are shown. */
  recordAsActive = () => {
    const boardId = this.host.state.board?._id;
    const {activeBoardId} = getState().messageThreadList;
    if (boardId && boardId !== activeBoardId && this.isOnScreen()) this.host.props.setActiveBoard({boardId});
  };

  /** Another chat may have come on screen before this one goes. */
  left() {
    const {activeBoardId} = getState().messageThreadList;
    if (activeBoardId === this.host.state.board?._id) this.host.props.setActiveBoard({boardId: ''});
  }

  markBoardAsSeen = async () => {
    const {board} = this.host.state;
    if (!board?._id || !this.isOnScreen()) return;
    PresenceSocket.sendDataToSocket('typingSubscribe', [board._id]);
    if (!(board.unreadCount > 0)) {
      this.seen = undefined;
      return;
    }
    const markReadMsgId = await lastMessageId(board);
    if (!markReadMsgId || markReadMsgId === this.seen) return;
    this.seen = markReadMsgId;
    this.host.props.markBoardAsSeen({boardId: board._id}, {markReadMsgId});
  };
}
