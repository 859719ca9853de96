import type {Boards} from '@/database';
import {BoardsDao} from '@/database/operations';
import {getUserId} from '@/lib/currentUser';
import {showToast} from '@/lib/toast';
import type {ChatProps} from './chatProps';

/** The state of the search for an existing chat: it is running, it has found none, or the chat is shown. */
export type Finding = 'searching' | 'none' | 'shown' | undefined;

interface Host {
  recipients: () => readonly {id: string}[];
  findOneToOne: ChatProps['findOneToOne'];
  onFinding: (finding: Finding) => void;
  onChatFound: (board: Boards) => void;
}

/** Looks for an existing chat with the recipient of a new chat, if there is only one recipient. */
export class FoundChat {
  constructor(private readonly host: Host) {}

  private get recipient(): string | undefined {
    const others = this.host.recipients().filter(({id}) => id !== getUserId());
    return others.length === 1 ? others[0].id : undefined;
  }

  /** Call this when the recipients have changed. */
  search() {
    const oneToOneContactId = this.recipient;
    this.host.onFinding(oneToOneContactId ? 'searching' : undefined);
    if (!oneToOneContactId) return;
    this.host.findOneToOne({oneToOneContactId}, async (isBusy, refusal, boardId) => {
      const board = boardId && (await BoardsDao.getSingleBoard(boardId));
      // The user may have chosen somebody else meanwhile.
      if (this.recipient !== oneToOneContactId) return;
      if (refusal) showToast(refusal, 'long');
      this.host.onFinding(isBusy ? 'searching' : boardId === '' ? 'none' : undefined);
      if (board) this.host.onChatFound(board);
    });
  }
}
