import type {Boards} from '@/database';
import {BoardsDao} from '@/database/operations';
import {getUserId} from '@/lib/currentUser';
import {showToast} from '@/lib/toast';
import type {ChatProps} from './chatProps';

/** How far it is: the chat is being looked for, there is none, or it shows under the recipients. */
export type Finding = 'searching' | 'none' | 'shown' | undefined;

interface Host {
  recipients: () => readonly {id: string}[];
  findOneToOne: ChatProps['findOneToOne'];
  tell: (finding: Finding) => void;
  show: (board: Boards) => void;
}

/** Looks for the chat that there may be already with the only recipient of a new one. */
export class FoundChat {
  constructor(private readonly host: Host) {}

  private get recipient(): string | undefined {
    const others = this.host.recipients().filter(({id}) => id !== getUserId());
    return others.length === 1 ? others[0].id : undefined;
  }

  /** To be called when the recipients have changed. */
  search() {
    const oneToOneContactId = this.recipient;
    this.host.tell(oneToOneContactId ? 'searching' : undefined);
    if (!oneToOneContactId) return;
    this.host.findOneToOne({oneToOneContactId}, async (isBusy, refusal, boardId) => {
      const board = boardId && (await BoardsDao.getSingleBoard(boardId));
      // Somebody else may be chosen by now.
      if (this.recipient !== oneToOneContactId) return;
      if (refusal) showToast(refusal, 'long');
      this.host.tell(isBusy ? 'searching' : boardId === '' ? 'none' : undefined);
      if (board) this.host.show(board);
    });
  }
}
