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
  /** What everyone in the workspace may do. */
  access: number;
  chosen: readonly Person[];
  /** What they may do. */
  membersAccess: number;
  exceptions: readonly {_id?: string; marked?: boolean}[];
}

/** A new room as the server wants it, which also takes how a form for it stands. */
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
