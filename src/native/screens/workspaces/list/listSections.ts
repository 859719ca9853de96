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

/** What an entry names; nothing for a record of no known kind. */
export function namedRecord(entry: Entry): {id: string; isBoard: boolean} | undefined {
  if (typeof entry === 'string') return {id: entry, isBoard: entry.startsWith('i')};
  return entry.type ? {id: entry.id, isBoard: entry.type !== 'workspace'} : undefined;
}
