import {useSelector} from 'react-redux';
import {emptyArray} from '@/lib/empty';
import type {RootState} from '@/store/rootReducer';
import type {WorkspaceMember} from './MemberItem';

/** The people of a workspace. The store holds one list at a time: that of another workspace counts as none. */
export const useMembers = (wsId?: string): readonly WorkspaceMember[] =>
  useSelector(({workspace: {activeWsMembers}}: RootState) =>
    wsId && activeWsMembers?.wsId === wsId ? activeWsMembers.members : undefined,
  ) ?? emptyArray;
