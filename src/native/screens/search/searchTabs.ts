/**
 * The tabs of the search, in order. `initialTab` is an index of this list. The assistant (`BotActions.ts`)
 * and the header (`HeaderBar.tsx`) open tabs by their index, so change these numbers together with the order.
 */
export const SEARCH_TABS = [
  {id: 'explore', title: 'Explore'},
  {id: 'workspace', title: 'Workspace'},
  {id: 'task', title: 'Tasks'},
  {id: 'message', title: 'Messages'},
  {id: 'meeting', title: 'Event'},
  {id: 'drive', title: 'Drive'},
  {id: 'email', title: 'Email'},
  {id: 'faq', title: 'Faq'},
  {id: 'file', title: 'File'},
] as const;

export type TabKey = (typeof SEARCH_TABS)[number]['id'];

export type SortTerm = {fieldName: string; order: 'asc' | 'desc'};

const by = (fieldName: string, order: SortTerm['order']) => [{fieldName, order}];

/** The sort orders to choose from. If `order` is null, the search service sorts by relevance. */
export const SEARCH_SORTS = [
  {id: 'bestMatch', text: 'Best match', order: null},
  {id: 'lastEditedNewest', text: 'Last edited: Newest', order: by('lMod', 'desc')},
  {id: 'lastEditedOldest', text: 'Last edited: Oldest', order: by('lMod', 'asc')},
  {id: 'createdNewest', text: 'Created: Newest', order: by('cOn', 'desc')},
  {id: 'createdOLdest', text: 'Created: Oldest', order: by('cOn', 'asc')},
] as const;

export type SearchSort = (typeof SEARCH_SORTS)[number];
