import {isFoundIn} from '@/lib/textSearch';
import type {WorkspaceGroup, WorkspaceSection} from '@/store/slices/workspaces';

/** A section of the workspace list, with its state: open or closed, and the selected group. */
export interface ListSection extends WorkspaceSection {
  show: boolean;
  selected: string;
}

/** The id of a record, alone or with its type. */
export type Entry = string | {id: string; type?: string};

/** The types of boards that are listed on the messages tab instead of the workspaces tab. */
export const CONVERSATIONS = ['discussion', 'directChat', 'groupChat'];

/** Removes records that are shown elsewhere: rooms and chats, and the organisation's own workspace. */
export const withoutOthers = (
  layout: readonly WorkspaceSection[] = [],
  accountWorkspaceId?: string,
): WorkspaceSection[] =>
  layout.map(section => ({
    ...section,
    data: section.data.filter((entry: Entry) => {
      const {id, type = ''} = typeof entry === 'string' ? {id: entry} : entry;
      return section.title === 'teamWS' ? id !== accountWorkspaceId : !CONVERSATIONS.includes(type);
    }),
  }));

const ORDER = ['starred', 'teamWS', 'sharedBoards'];
const ALL = 'all';
const rank = (title: string) => (ORDER.includes(title) ? ORDER.indexOf(title) : ORDER.length);

export const listSections = (layout: readonly WorkspaceSection[] = []): ListSection[] =>
  [...layout]
    .sort((one, other) => rank(one.title) - rank(other.title))
    .map(section => ({...section, show: true, selected: ALL}));

/**
 * Selects a group in a section, which then shows only the workspaces of this group. Selecting "All" shows all
 * workspaces in all sections again.
 */
export function narrowTo(
  group: WorkspaceGroup,
  title: string,
  sections: readonly ListSection[],
  layout: readonly WorkspaceSection[] = [],
): ListSection[] {
  if (group.id === ALL) return listSections(layout);
  const all: Entry[] = layout.find(section => section.title === title)?.data ?? [];
  const data = all.filter(entry => Object.hasOwn(group.data, typeof entry === 'string' ? entry : entry.id));
  return sections.map(section =>
    section.title === title ? {...section, selected: group.id, data} : section,
  );
}

interface Named {
  id: string;
  name?: string | null;
  category?: string | null;
}

/**
 * Returns the records of an open section that are stored and match the search. Ignores entries that are
 * objects without a type.
 */
export function listedIn<Stored extends Named>(
  {title, show, data}: Pick<ListSection, 'title' | 'show' | 'data'>,
  stored: ReadonlyMap<string, Stored>,
  search: string,
): Stored[] {
  if (!show) return [];
  const ids = (data as Entry[]).flatMap(entry =>
    typeof entry === 'string' ? entry : entry.type ? entry.id : [],
  );
  return [...new Set(ids)].flatMap(id => {
    const record = stored.get(id);
    if (!record || (title === 'teamWS' && record.category === 'account')) return [];
    return isFoundIn(search, record.name) ? record : [];
  });
}
