import {shallowEqual, useSelector} from 'react-redux';
import {emptyArray} from '@/lib/empty';
import {MEMBERS_FAILED} from '@/store/actions/workspace';
import type {RootState} from '@/store/rootReducer';
import type {WorkspaceMember} from './MemberItem';

/** The people of a workspace. The store holds one list at a time: that of another workspace counts as none. */
export const useMembers = (wsId?: string): readonly WorkspaceMember[] =>
  useSelector(({workspace: {activeWsMembers}}: RootState) =>
    wsId && activeWsMembers?.wsId === wsId ? activeWsMembers.members : undefined,
  ) ?? emptyArray;

/** How the last request for them stands. */
export const useMembersState = () =>
  useSelector(
    ({workspace: {activeWsMembersMessageLoad: state}}: RootState) => ({
      isLoading: !!state?.loader,
      hasFailed: state?.message === MEMBERS_FAILED,
    }),
    shallowEqual,
  );
