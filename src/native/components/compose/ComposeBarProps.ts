import type {ReactNode} from 'react';
import type {StyleProp, TextStyle, ViewStyle} from 'react-native';
import type {ComposedData} from './composeData';
import type {Mentionable} from './mentions';

export interface ComposeBarProps {
  onSendButtonClick?: (data: ComposedData) => void;
  textDidChange?: (text: string) => void;
  placeholder?: string;
  /** The text to begin with. */
  setInitText?: string;
  /** The text of what is being edited: it takes the place of the bar's text whenever it changes. */
  inputText?: string;
  autoFocus?: boolean;
  /** The board written to; its id keys the unsent text. */
  boardData?: {id?: string; type?: string | null} | null;
  boardDataId?: string;
  /** Those who can be mentioned. */
  contactData?: readonly Mentionable[];
  isGroupChat?: boolean;
  /** How many members the board has, and how to ask for those missing in `contactData`. */
  boardTotalMembers?: number;
  callMembersApi?: () => void;
  /** A chat that begins with this message, and its recipients. */
  newThreadData?: {isNewChat?: boolean; contactData?: readonly unknown[]} | null;
  /** Called in place of sending while a new chat has no recipients. */
  handleEmptyContacts?: () => void;
  /** The host allows sending, attaching and recording. */
  isValidData?: () => boolean;
  attachmentCLick?: () => void;
  /** The first post of a new room, which needs a workspace. */
  isFromNewDR?: boolean;
  isWsSelected?: boolean;
  newPostState?: unknown;
  isFromMediaPreview?: boolean;
  isFromComments?: boolean;
  replyTo?: unknown;
  isShowAlwaysSendBtn?: boolean;
  sendButtonText?: string | null;
  isShowAttach?: boolean;
  isShowCamera?: boolean;
  /** Draws the camera button in place of the bar's own. */
  renderCamera?: ((color: string) => ReactNode) | null;
  isShowAudio?: boolean;
  canRecord?: boolean;
  typingParticipant?: {id?: string};
  typingAnimationStop?: () => void;
  editTitle?: string;
  /** How many files the edited message or post has. */
  nEditComponents?: number;
  onEditMedia?: () => void;
  onCancelEdit?: () => void;
  /** Something is being edited: its text is no draft. */
  isFromEdit?: () => unknown;
  containerStyle?: StyleProp<ViewStyle>;
  buttons_container?: StyleProp<ViewStyle>;
  inputTextStyle?: StyleProp<TextStyle>;
  iconStyle?: StyleProp<ViewStyle>;
  sendViewStyle?: StyleProp<ViewStyle>;
}

/** What the unsent text is kept under. */
export const boardIdOf = ({boardDataId, boardData}: ComposeBarProps) => boardDataId || boardData?.id;
