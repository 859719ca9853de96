import {text} from './chats';
import {fixedId} from './ids';
import type {Organisation} from './organisation';
import {HOME, personId} from './people';
import type {Scale} from './seed';

const MINUTE = 60_000;
const WORDS = 'the plan for next week looks good to me and we can start with the small part first'.split(' ');

/** Fills the organisation with as many chats and messages as a measurement needs. */
export function seedScale(
  organisation: Organisation,
  {boards = 0, messagesPerBoard = 20, messages = 0}: Scale,
) {
  const now = Date.now();

  function chat(name: string, count: number, latest: number) {
    const start = latest - count * MINUTE;
    const board = organisation.addBoard({
      id: fixedId(`chat ${name}`),
      accountId: HOME,
      type: 'groupChat',
      name,
      ownerId: personId('demo'),
      createdOn: start - MINUTE,
    });
    const members = ['demo', 'mira', 'amara'].map(personId);
    for (const member of members) organisation.join(board, member, 25, start);
    for (let at = 0; at < count; at++) {
      const words = WORDS.slice(at % 7, (at % 7) + 4 + (at % 9)).join(' ');
      organisation.addMessage(board, {
        id: `m-${board.id}-${at}`,
        boardId: board.id,
        fromId: members[at % 3],
        createdOn: start + at * MINUTE,
        components: [{...text(`${at + 1}: ${words}`), componentId: 'text-1'}],
      });
    }
    for (const membership of board.members.values()) membership.unread = 0;
  }

  for (let at = 0; at < boards; at++)
    chat(`Project ${at + 1}`, messagesPerBoard, now - (at + 60) * 10 * MINUTE);
  if (messages) chat('Long history', messages, now - 2 * MINUTE);
}
