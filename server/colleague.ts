import {tellMessage, tellPost} from './events';
import {text} from './organisation/chats';
import {isChat} from './organisation/organisation';
import type {Board, Person} from './organisation/types';
import type {World} from './world';

const REPLIES = [
  'Good idea, let us do that!',
  'Thanks! I will have a look after lunch.',
  'Makes sense to me 👍',
  'Nice, that was quick.',
  'Can we talk about it in the stand-up tomorrow?',
  'Perfect, exactly what I needed.',
];
const QUESTION_REPLIES = [
  'Yes, works for me.',
  'Let me check and come back to you.',
  'I think so, but ask Samuel, too.',
];
const FILE_REPLY = 'Got it, thanks for sending!';

/**
 * Plays a colleague who reads new messages and posts, types for a moment and replies. With it a developer
 * sees live updates without a second user.
 */
export class Colleague {
  private timers = new Set<NodeJS.Timeout>();
  private count = 0;

  constructor(
    private world: World,
    private isActive: boolean,
  ) {}

  setActive(on: boolean) {
    this.isActive = on;
    if (!on) this.stop();
  }
  stop() {
    for (const timer of this.timers) clearTimeout(timer);
    this.timers.clear();
  }

  onNewEntry(entryId: string, author: Person) {
    const {organisation} = this.world;
    const entry = organisation.entries.get(entryId);
    const board = organisation.boards.get(entry?.boardId ?? '');
    if (!this.isActive || !entry || !board) return;
    const answerer = this.findAnswerer(board, author);
    if (!answerer) return;

    const [first] = entry.components;
    const isQuestion = /[?？؟]\s*$/.test(first?.componentBody ?? '');
    const choice = isQuestion ? QUESTION_REPLIES : REPLIES;
    const reply = first?.componentType === 'text' ? choice[this.count++ % choice.length] : FILE_REPLY;

    this.later(500, () => {
      organisation.markRead(board, answerer.id);
      if ('hiddenFrom' in entry) tellMessage(this.world, entry, 'zme', [author.id]);
    });
    for (const delay of [700, 1300]) this.later(delay, () => this.world.live.typing(board.id, answerer.id));
    this.later(2000, () => {
      const answer = {boardId: board.id, fromId: answerer.id, components: [text(reply)]};
      if (isChat(board)) return tellMessage(this.world, organisation.addMessage(board, answer), 'm');
      const isComment = 'postType' in entry && entry.postType === 'comment';
      const parentId = isComment ? entry.parentId : entry.id;
      const comment = organisation.addPost(board, {...answer, postType: 'comment', parentId});
      tellPost(this.world, comment, 'pc');
      const parent = organisation.entries.get(parentId);
      if (parent && 'postType' in parent) tellPost(this.world, parent, 'pe');
    });
  }

  /** Returns another member of the board who isn't online, because people who are online reply themselves. */
  private findAnswerer(board: Board, author: Person): Person | undefined {
    const others = [...board.members.keys()].filter(id => id !== author.id && !this.world.live.isHere(id));
    return this.world.organisation.people.get(others[this.count % others.length] ?? '');
  }

  private later(delay: number, act: () => void) {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      act();
    }, delay);
    timer.unref();
    this.timers.add(timer);
  }
}
