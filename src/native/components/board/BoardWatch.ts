import type {Subscription} from 'rxjs';
import {databaseManager, tableNames, type Boards, type Contacts} from '@/database';
import {discussionActions} from '@/store/actions/rooms';
import {dispatch} from '@/store/storeRef';

interface Listener {
  /** Also after every change: the record stays the same object. */
  onBoard: (board: Boards, isFirst: boolean) => void;
  onMembers: (members: Contacts[]) => void;
  onRecentMembers: (members: Contacts[]) => void;
  /** It was deleted; nothing more will be told of it. */
  onGone: () => void;
}

const ignored = {error: () => {}};

/** Of many people an answer names only some: nothing in it tells who has come, and who has left. */
function askForOthers({_id, isMember, membersCount}: Boards, members: Contacts[]) {
  if (_id && isMember && membersCount && members.length !== membersCount)
    dispatch(discussionActions.getBoardMembers({rId: _id}));
}

/** Follows one stored chat at a time, with its people. */
export class BoardWatch {
  private subscriptions: Subscription[] = [];
  /** Raised whenever another chat is followed, or none: an older look-up gives way. */
  private turn = 0;

  stop() {
    this.turn++;
    for (const subscription of this.subscriptions) subscription.unsubscribe();
    this.subscriptions = [];
  }

  /** Answers false when there is no such record. */
  async follow(id: string, {onBoard, onMembers, onRecentMembers, onGone}: Listener): Promise<boolean> {
    this.stop();
    const {turn} = this;
    const boards = databaseManager.active.get<Boards>(tableNames.Boards);
    const board = await boards.find(id).catch(() => undefined);
    if (turn !== this.turn) return true;
    if (!board) return false;
    let isFirst = true;
    const next = () => {
      onBoard(board, isFirst);
      isFirst = false;
    };
    const complete = () => {
      this.stop();
      onGone();
    };
    let isAsked = false;
    const tellMembers = (members: Contacts[]) => {
      if (!isAsked) askForOthers(board, members);
      isAsked = true;
      onMembers(members);
    };
    this.subscriptions = [
      board.observe().subscribe({next, complete, ...ignored}),
      board.members.observe().subscribe({next: tellMembers, ...ignored}),
      board.recentMembers.observe().subscribe({next: onRecentMembers, ...ignored}),
    ];
    return true;
  }
}
