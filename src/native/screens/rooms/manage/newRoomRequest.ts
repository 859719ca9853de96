import {userIdOf, type Person} from '@/components/people/person';
import type {Emoji} from '@/components/logoEmojis';
import type {Workspaces} from '@/database';
import {AccessLevel} from '@/lib/accessRules';
import {getUserId} from '@/lib/currentUser';
import {emojiText} from '@/lib/emojiText';

interface NewRoom {
  name: string;
  picture: Emoji;
  wsId: string;
  workspace?: Pick<Workspaces, 'id' | 'wsId' | 'name'>;
  /** The access of everyone in the workspace. */
  access: number;
  chosen: readonly Person[];
  /** The access of the people in `chosen`. */
  membersAccess: number;
  exceptions: readonly {_id?: string; marked?: boolean}[];
}

/**
 * Returns the request that creates a room. The server also expects the state of the form, such as
 * `currentTab`.
 */
export function newRoomRequest(room: NewRoom) {
  const {name, picture, wsId, workspace, access, chosen, membersAccess, exceptions} = room;
  return {
    profileIcon: false,
    logo: {type: 'emoji', val: picture},
    category: '',
    emoji: emojiText(picture.unicode),
    currentTab: 1,
    addUserOpened: false,
    sumMenuOpened: false,
    type: 'discussion',
    allowedForPost: {
      isAllMembers: true,
      members: exceptions.filter(({marked}) => marked).map(({_id}) => ({userId: _id, access})),
    },
    name,
    desc: '',
    isAllMembers: true,
    access,
    allPWSMembers: {enable: access !== 0, access},
    showWarningButton: true,
    members: [
      ...chosen.map(person => ({userId: userIdOf(person), access: membersAccess})),
      {userId: getUserId(), access: AccessLevel.OWNER},
    ],
    wsId,
    showWorkspaces: false,
    showWsMembersAccess: true,
    membersAccess,
    isObc: true,
    poc: {
      resourceType: 'ws',
      resourceId: workspace?.id,
      wsId: workspace?.wsId,
      wsName: workspace?.name,
    },
  };
}
