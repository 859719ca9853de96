import {isFoundIn} from '@/lib/search';
import type {WorkspaceGroup, WorkspaceSection} from '@/store/slices/workspace';

/** A part of the workspace list as it is shown: open or folded, and narrowed to one of its groups. */
export interface ListSection extends WorkspaceSection {
  show: boolean;
  selected: string;
}

/** Names a stored record by its bare id, or with its kind. */
export type Entry = string | {id: string; type?: string};

/** They have their place among the messages. */
export const CONVERSATIONS = ['discussion', 'directChat', 'groupChat'];

/** Leaves out what stands elsewhere, as far as the layout tells: a section may hold nothing more. */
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

/** Keeps only what belongs to the group. "All" brings back every section as it came. */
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
 * What an open section lists: those of its entries that are stored and belong there, as far as they are searched for. An
 * entry of no known kind names nothing.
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
