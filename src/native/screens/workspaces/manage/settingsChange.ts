import type {WorkspaceSettings} from '@/database';

export const rights = ['whoCanAcceptRequests', 'whoCanCreateBoard', 'whoCanInviteUsers'] as const;
export type Right = (typeof rights)[number];

/** What the settings screen can change. */
export interface Settings {
  type?: string;
  settings: Pick<WorkspaceSettings, Right>;
}

type Member = string | {id: string};

/** The settings with one right given to all members, or taken back to those who are named. */
export const withRight = ({type, settings}: Settings, right: Right, all: boolean): Settings => ({
  type,
  settings: {...settings, [right]: {roles: [], members: [], ...settings[right], all}},
});

/** The body that saves the settings: those that the workspace has, in the server's form. */
export function settingsBody({type, settings}: Settings) {
  const entries = rights.flatMap(right => {
    const holders: {all?: unknown; members?: Member[]} | undefined = settings[right];
    if (!holders) return [];
    if (right !== 'whoCanCreateBoard' || holders.all !== 'members') return [[right, holders]];
    // An older form of the server's for "only those who are named".
    const members = holders.members?.map(member => (typeof member === 'string' ? member : member.id));
    return [[right, {...holders, all: false, members}]];
  });
  return {settings: Object.fromEntries(entries), type};
}
