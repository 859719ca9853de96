import type {NavigationProp, RouteProp} from '@react-navigation/native';
import {connect, type ConnectedProps} from 'react-redux';
import {messageBoardsActions} from '@/store/actions/messageBoards';
import {previewActions} from '@/store/actions/preview';
import {threadActions} from '@/store/actions/threadList';
import type {RootState} from '@/store/rootReducer';

export interface ChatParams {
  /** The board's local record. */
  board_id?: string;
  isNewChat?: boolean;
  /** People chosen in advance for a new chat. */
  contacts?: any[];
  /** The server's id of the message to go to. */
  gotoMszId?: string | null;
  isFromNotification?: boolean;
  isFromNotificationTab?: boolean;
  universalSearch?: boolean;
  replyPrivateScroll?: {messageId?: string} | null;
}

const mapState = ({createMessage, preview, messageBoards, messageThreadList, notification}: RootState) => ({
  contactData: createMessage.contactData,
  topicName: createMessage.topicName,
  reply: preview.reply,
  replyPrivate: preview.replyPrivate,
  searchMode: preview.searchModeOn,
  oneToOneBoardId: preview.oneToOneBoardId,
  laMod: preview.laMod,
  messagetraceInfo: preview.messagetraceInfo,
  nBoardId: messageBoards.nBoardId,
  refresh_chat_screen: messageThreadList.refresh_chat_screen,
  searchMessageId: messageThreadList.gotoMessageId,
  notificationTyping: notification.typing,
});

/** Binds the chat screen to the store. */
export const connector = connect(mapState, {
  markBoardAsSeen: threadActions.markBoardAsSeen,
  replayMessageResolve: threadActions.replayMessageResolve,
  createNewBoard: messageBoardsActions.createNewBoard,
  findOneToOne: previewActions.findOneToOne,
  replyTo: previewActions.replyTo,
  replyToPrivate: previewActions.replyToPrivate,
  searchModeOn: previewActions.searchModeOn,
  searchModeOff: previewActions.searchModeOff,
  reactMessage: previewActions.reactMessage,
  showMsgTraceInfo: previewActions.showMsgTraceInfo,
  setMessageReminder: previewActions.setMessageReminder,
  deleteMessageReminder: previewActions.deleteMessageReminder,
});

export interface ChatProps extends ConnectedProps<typeof connector> {
  navigation: NavigationProp<any>;
  route: RouteProp<Record<string, ChatParams | undefined>>;
}
