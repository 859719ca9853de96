import type {Boards} from '@/database';

/** The data and callbacks that the chat screen passes to `ChatOptionsSheet`. */
export interface ChatOptionsProps {
  /** The open chat. Undefined until it has loaded. */
  board?: Boards;
  /** Whether the user is a member of the chat. */
  isParticipantFound: boolean;
  /** Returns to the chat and scrolls to the message with this id. */
  gotoMessage: (messageId: string) => void;
  gotoLatestMessage: () => void;
  /** Asks whether to discard the typed text or recorded clip. Rejects if the user keeps it. */
  composeBarDiscardAlert: () => Promise<void>;
  clearComposebar: () => void;
  /** Cancels the reply that the user has started. */
  giveUpReply: () => void;
  /** Lets the user select messages in the chat. */
  startSelection: () => void;
  /** Shows or hides a loader that covers the screen while the history is being cleared. */
  setLoading: (isLoading: boolean) => void;
}

/** The methods that the chat screen calls through the ref of the sheet. */
export interface ChatOptionsRef {
  openBottomDrawer(): void;
  closeBottomDrawer(): void;
}
