import {text} from './chats';
import {fixedId} from './ids';
import type {Organisation} from './organisation';
import {HOME, personId} from './people';
import type {Scale} from './seed';

const MINUTE = 60_000;
const WORDS = 'the plan for next week looks good to me and we can start with the small part first'.split(' ');

/** Adds many chats, messages and posts for performance measurements. */
export function seedScale(
  organisation: Organisation,
  {boards = 0, messagesPerBoard = 20, messages = 0, posts = 0}: Scale,
) {
  const now = Date.now();

  function board(type: 'groupChat' | 'discussion', name: string, count: number, latest: number) {
    const start = latest - count * MINUTE;
    const made = organisation.addBoard({
      id: fixedId(`chat ${name}`),
      accountId: HOME,
      type,
      name,
      ownerId: personId('demo'),
      createdOn: start - MINUTE,
    });
    const members = ['demo', 'mira', 'amara'].map(personId);
    for (const member of members) organisation.join(made, member, 25, start);
    for (let at = 0; at < count; at++) {
      const words = WORDS.slice(at % 7, (at % 7) + 4 + (at % 9)).join(' ');
      const entry = {
        id: `m-${made.id}-${at}`,
        boardId: made.id,
        fromId: members[at % 3],
        createdOn: start + at * MINUTE,
        components: [{...text(`${at + 1}: ${words}`), componentId: 'text-1'}],
      };
      if (type === 'groupChat') organisation.addMessage(made, entry);
      else organisation.addPost(made, entry);
    }
    for (const membership of made.members.values()) membership.unread = 0;
  }

  for (let at = 0; at < boards; at++)
    board('groupChat', `Project ${at + 1}`, messagesPerBoard, now - (at + 60) * 10 * MINUTE);
  if (posts) board('discussion', 'Long story', posts, now - 2 * MINUTE);
  if (messages) board('groupChat', 'Long history', messages, now - 2 * MINUTE);
}
