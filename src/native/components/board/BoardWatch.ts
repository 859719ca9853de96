import type {Subscription} from 'rxjs';
import {databaseManager, tableNames, type Boards, type Contacts} from '@/database';
import {discussionActions} from '@/store/actions/rooms';
import {dispatch} from '@/store/storeRef';

interface Listener {
  /** Called at the start and after every change. `board` is the same object each time, with new values. */
  onBoard: (board: Boards, isFirst: boolean) => void;
  onMembers: (members: Contacts[]) => void;
  onRecentMembers: (members: Contacts[]) => void;
  /** Called when the record has been deleted. No other callback is called after it. */
  onGone: () => void;
}

const ignored = {error: () => {}};

/**
 * Requests the list of all members if the number of stored members is wrong. Other responses name only some
 * members of a large board, so they don't tell who has joined or left.
 */
function loadAllMembers({_id, isMember, membersCount}: Boards, members: Contacts[]) {
  if (_id && isMember && membersCount && members.length !== membersCount)
    dispatch(discussionActions.getBoardMembers({rId: _id}));
}

/** Observes a stored chat or room and its members. It observes only one board at a time. */
export class BoardWatch {
  private subscriptions: Subscription[] = [];
  /**
   * Increased by each `follow` and `stop`. An older `follow` that is still reading the record then gives up.
   */
  private turn = 0;

  stop() {
    this.turn++;
    for (const subscription of this.subscriptions) subscription.unsubscribe();
    this.subscriptions = [];
  }

  /**
   * Observes the board with this record id instead of the previous one. Returns false if there is no such
   * record.
   */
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
    let isFirstList = true;
    const membersChanged = (members: Contacts[]) => {
      if (isFirstList) loadAllMembers(board, members);
      isFirstList = false;
      onMembers(members);
    };
    this.subscriptions = [
      board.observe().subscribe({next, complete, ...ignored}),
      board.members.observe().subscribe({next: membersChanged, ...ignored}),
      board.recentMembers.observe().subscribe({next: onRecentMembers, ...ignored}),
    ];
    return true;
  }
}
