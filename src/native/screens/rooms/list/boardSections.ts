import type {Boards} from '@/database';
import {isFoundIn} from '@/lib/textSearch';

const TITLES: Record<string, string> = {
  discussion: 'Discussions',
  document: 'Documents',
  embeddedweb: 'Web Pages',
  table: 'Applications',
  task: 'Tasks',
};
// Chats also belong to the organisation's own workspace, but they are listed on the messages tab.
const NOT_LISTED = ['file', 'widget', 'directChat', 'groupChat'];

interface Filter {
  roomsOnly: boolean;
  search: string;
}

/** Groups the boards by type. Leaves out boards of which the user isn't a member. */
export function boardSections(boards: readonly Boards[], {roomsOnly, search}: Filter) {
  const byType = new Map<string, Boards[]>();
  for (const board of boards) {
    const {type, name, isMember} = board;
    const isListed = roomsOnly ? type === 'discussion' : !NOT_LISTED.includes(type);
    if (!isMember || !isListed || !isFoundIn(search, name)) continue;
    byType.set(type, [...(byType.get(type) ?? []), board]);
  }
  return [...byType]
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .map(([type, data]) => ({title: TITLES[type.toLowerCase()] ?? type, data}));
}
