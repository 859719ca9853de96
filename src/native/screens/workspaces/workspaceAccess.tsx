import {useState} from 'react';
import {StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import type {Workspaces} from '@/database';
import {isInWorkspace} from '@/lib/accessRules';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** The columns on which `useHasNoAccess` depends. */
export const ACCESS_COLUMNS = ['userStatus', 'isMember'];

/** Whether the workspace was deleted while a screen showed it, or the user isn't a member. */
export function useHasNoAccess(id: string | undefined, workspace: Workspaces | undefined): boolean {
  const [seenId, setSeenId] = useState<string>();
  if (workspace && workspace.id !== seenId) setSeenId(workspace.id);
  return workspace ? !(workspace.isMember && isInWorkspace(workspace)) : !!id && id === seenId;
}

export const NoAccess = () => <Text style={styles.notice}>No access to this workspace !!!</Text>;

const styles = StyleSheet.create({
  notice: {padding: 32, textAlign: 'center', fontSize: normalize(16), color: colors.zolvaGray},
});
