import type {Logo} from '@/database';
import {getUserId} from '@/lib/currentUser';
import type {NamedPerson} from '@/lib/names';
import {workspaceActions} from '@/store/actions/workspaces';
import {dispatch} from '@/store/storeRef';

/** A workspace that the user can join. */
export interface BrowsedWorkspace {
  id: string;
  name?: string;
  desc?: string;
  logo?: Logo;
  owner?: NamedPerson;
  userStatus?: string;
  type?: string;
}

export const isLocked = ({userStatus, type}: BrowsedWorkspace) =>
  userStatus === 'nonMember' && type === 'open';

/** Accepts an invitation, or asks to join. Joining a public workspace needs no approval. */
export function join({id: wId, userStatus}: BrowsedWorkspace, onSuccess?: () => void) {
  const payload = {
    wId,
    userId: getUserId(),
    q: '',
    is_append: false,
    isFirstTimeLoaded: false,
    skip: 0,
  };
  const {acceptToJoinWorkSpace, requestToJoinWorkSpace} = workspaceActions;
  dispatch((userStatus === 'invited' ? acceptToJoinWorkSpace : requestToJoinWorkSpace)(payload, onSuccess));
}
