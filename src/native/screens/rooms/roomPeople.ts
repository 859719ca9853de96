import type {Mentionable} from '@/components/compose/mentions';
import type {Boards} from '@/database';

export type MentionablePerson = Mentionable & {id: string};

interface People {
  room?: Pick<Boards, 'allPBMembers' | 'allPWSMembers'>;
  members: readonly MentionablePerson[];
  /** The table or document to which the room is linked, if any. */
  parent?: Pick<Boards, 'isAllMembers'> | null;
  parentMembers: readonly MentionablePerson[];
  workspaceMembers: readonly MentionablePerson[];
}

/** Removes duplicates. The first entry of each person stays. */
export const withoutRepeats = (people: readonly MentionablePerson[]): MentionablePerson[] => {
  const byId = new Map<string, MentionablePerson>();
  for (const person of people) if (!byId.has(person.id)) byId.set(person.id, person);
  return [...byId.values()];
};

/**
 * Returns the people who can be mentioned in a room: its members, and the other people who have access to it.
 */
export const mentionable = ({room, members, parent, parentMembers, workspaceMembers}: People) =>
  withoutRepeats([
    ...members,
    ...(room?.allPBMembers?.enable ? parentMembers : []),
    ...(room?.allPWSMembers?.enable || parent?.isAllMembers ? workspaceMembers : []),
  ]);
