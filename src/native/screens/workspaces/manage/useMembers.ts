import {shallowEqual, useSelector} from 'react-redux';
import {emptyArray} from '@/lib/empty';
import {MEMBERS_FAILED} from '@/store/actions/workspace';
import type {RootState} from '@/store/rootReducer';
import type {WorkspaceRole} from '@/store/slices/workspace';
import type {WorkspaceMember} from './MemberItem';

/** The people of a workspace, once somebody has asked for them. */
export const useMembers = (wsId: string): readonly WorkspaceMember[] =>
  useSelector(({workspace}: RootState) => workspace.activeWsMembers[wsId]?.members) ?? emptyArray;

/** How the last request for them stands. */
export const useMembersState = (wsId: string) =>
  useSelector(
    ({
      workspace: {
        activeWsMembersMessageLoad: {[wsId]: state},
      },
    }: RootState) => ({
      isLoading: !!state?.loader,
      hasFailed: state?.message === MEMBERS_FAILED,
    }),
    shallowEqual,
  );

/** The roles that they can have there. */
export const useMemberRoles = (wsId: string): readonly WorkspaceRole[] =>
  useSelector(({workspace}: RootState) => workspace.wsMemberRoles[wsId]) ?? emptyArray;
