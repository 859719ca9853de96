import type {Logo} from '@/database';
import {getUserId} from '@/lib/currentUser';
import type {NamedPerson} from '@/lib/names';
import {workspaceActions} from '@/store/actions/workspace';
import {dispatch} from '@/store/storeRef';

/** A workspace as it is offered for joining. */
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

/** Takes up an invitation; else asks to join, which lets the user in at once where the workspace is public. */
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
