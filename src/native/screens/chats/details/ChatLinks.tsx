import {openBoard} from '@/components/board/openBoard';
import type {Boards} from '@/database';
import {goBack, navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {DetailRow} from '@/components/DetailRow';

/** Parameters that the chat and the chat list pass to the details screens. */
export interface ChatDetailsParams {
  /** Opens the chat at this message. */
  gotoMszCB?: (messageId: string) => void;
}

/** Two rows that open the files of a chat and the search in it. */
export function ChatLinks({board, params}: {board: Boards; params: ChatDetailsParams}) {
  const {gotoMszCB} = params;

  const gotoMessage = (messageId: string) => {
    if (!gotoMszCB) return;
    goBack();
    gotoMszCB(messageId);
  };
  const search = () => {
    goBack();
    openBoard(board, {searchMode: true});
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
