import type {Boards} from '@/database';

/** What the chat's options sheet (`../options/ChatOptionsSheet`) is given by the screen that mounts it. */
export interface ChatOptionsProps {
  /** The open chat; nothing before it is read. */
  board?: Boards;
  /** Whether the user takes part in the chat. */
  isParticipantFound: boolean;
  /** Shows a message of the chat, by the server's id, once the screen is back. */
  gotoMessage: (messageId: string) => void;
  gotoLatestMessage: () => void;
  /** Asks before a recorded clip or typed text is given up; rejects when the user keeps it. */
  composeBarDiscardAlert: () => Promise<void>;
  clearComposebar: () => void;
  /** The next message answers none. */
  giveUpReply: () => void;
  /** Begins selection mode. */
  startSelection: () => void;
  /** The overlay that covers the screen while the history is being cleared. */
  setLoading: (isLoading: boolean) => void;
}

/** What the screen calls through the sheet's reference. */
export interface ChatOptionsRef {
  openBottomDrawer(): void;
  closeBottomDrawer(): void;
}
