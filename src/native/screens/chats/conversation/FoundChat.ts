import type {Boards} from '@/database';
import {BoardsDao} from '@/database/operations';
import {getUserId} from '@/lib/currentUser';
import {showToast} from '@/lib/toast';
import type {ChatProps} from './chatProps';

/** How far it is: the chat is being looked for, there is none, or it shows under the recipients. */
export type Finding = 'searching' | 'none' | 'shown' | undefined;

interface Host {
  recipients: () => readonly {id: string}[] | undefined;
  findOneToOne: ChatProps['findOneToOne'];
  tell: (finding: Finding) => void;
}

/** Looks for the chat that there may be already with the only recipient of a new one. */
export class FoundChat {
  constructor(private readonly host: Host) {}

  private get recipient(): string | undefined {
    const others = (this.host.recipients() ?? []).filter(({id}) => id !== getUserId());
    return others.length === 1 ? others[0].id : undefined;
  }

  /** To be called when the recipients have changed. The store tells when the search has ended. */
  search() {
    const oneToOneContactId = this.recipient;
    this.host.tell(oneToOneContactId ? 'searching' : undefined);
    if (!oneToOneContactId) return;
    this.host.findOneToOne({oneToOneContactId}, (isBusy, refusal) => {
      if (this.recipient !== oneToOneContactId) return;
      this.host.tell(isBusy ? 'searching' : undefined);
      if (refusal) showToast(refusal, 'long');
    });
  }

  /** The chat with the id that the search has brought, unless somebody else is chosen by then. */
  async read(boardId?: string): Promise<Boards | null> {
    const {recipient} = this;
    if (!recipient || !boardId) {
      this.host.tell(recipient ? 'none' : undefined);
      return null;
    }
    const board = await BoardsDao.getSingleBoard(boardId);
    if (this.recipient !== recipient) return null;
    this.host.tell(undefined);
    return board;
  }
}
