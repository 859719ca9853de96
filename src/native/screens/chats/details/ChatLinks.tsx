import {useDispatch} from 'react-redux';
import type {Boards} from '@/database';
import {goBack, navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {previewActions} from '@/store/actions/preview';
import {DetailRow} from '@/components/DetailRow';

/** What the chat, or the list of chats, tells the screens about a chat. */
export interface ChatDetailsParams {
  /** Shows a message in the chat beneath. */
  gotoMszCB?: (messageId: string) => void;
  /** The list opened the screen: no chat lies beneath it. */
  fromThreadListView?: boolean;
  /** Opens the chat, for a list that has opened the screen. */
  onChatSearch?: (board: Boards) => void;
}

/** The ways from a chat's details to its files and to a search in it. */
export function ChatLinks({board, params}: {board: Boards; params: ChatDetailsParams}) {
  const dispatch = useDispatch();
  const {gotoMszCB, fromThreadListView, onChatSearch} = params;

  const gotoMessage = (messageId: string) => {
    if (!gotoMszCB) return;
    goBack();
    gotoMszCB(messageId);
  };
  const search = () => {
    dispatch(previewActions.searchModeOn());
    goBack();
    if (fromThreadListView) onChatSearch?.(board);
  };
  return (
    <>
      <DetailRow
        icon="Contact_MediaFiles"
        iconSize={20}
        title="Media & Files"
        isLink
        onPress={() => navigate(ROUTE_NAMES.VIEW_FILES, {threadId: board._id, thread: board, gotoMessage})}
      />
      <DetailRow icon="Contact_Search" title="Chat Search" isLink onPress={search} />
    </>
  );
}
