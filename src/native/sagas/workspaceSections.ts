import {present} from '@/lib/lists';
import type {WorkspaceGroup, WorkspaceSection} from '@/store/slices/workspaces';
import {idIn} from './shared/sagaHelpers';

/** An id, or the record of a workspace or board. */
type Entry = string | {id: string; logo?: unknown; type?: string};
type Group = {name: string; so: Entry[]};
export type WorkspaceLayout = Record<string, {all?: Entry[]; so?: Entry[]; groups?: Record<string, Group>}>;

const ORDER = ['starred', 'teamWS', 'sharedBoards'];
const ALL: WorkspaceGroup = {title: 'All Workspaces', id: 'all', data: {}};

const hasNoLogo = (entry: Entry) => typeof entry !== 'string' && entry.logo === null;

/**
 * Returns the ids of everything in the workspace list: the user's workspaces, and the boards in its other
 * sections. Returns undefined if the server doesn't list the workspaces.
 */
export const listedWorkspaces = (layout?: WorkspaceLayout | null): string[] | undefined =>
  layout?.teamWS?.all &&
  present(Object.values(layout)).flatMap(({all, so}) => [...present(all), ...present(so)].map(idIn));

const group = ([id, {name, so}]: [string, Group]): WorkspaceGroup => ({
  title: name,
  data: Object.fromEntries(present(so).map(entry => [idIn(entry), true])),
  id,
});

const rank = ({title}: WorkspaceSection) => (ORDER.includes(title) ? ORDER.indexOf(title) : ORDER.length);

/**
 * Returns the sections of the workspace list in their order, from the layout that the server stores for the
 * user.
 */
export function workspaceSections(layout?: WorkspaceLayout | null): WorkspaceSection[] {
  const sections = Object.entries(layout ?? {}).flatMap(([title, section]): WorkspaceSection[] => {
    const {all, so, groups} = section ?? {};
    const data = present(all ?? so);
    if (data.length === 0) return [];
    const named = Object.entries(groups ?? {})
      .filter(([, one]) => one)
      .map(group);
    return [{title, data, groups: named.length > 0 ? [ALL, ...named] : []}];
  });
  const [first, ...others] = sections.sort((one, other) => rank(one) - rank(other));
  return first ? [{...first, data: first.data.filter(entry => !hasNoLogo(entry))}, ...others] : [];
}
