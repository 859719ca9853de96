import {useState} from 'react';
import {StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import type {Workspaces} from '@/database';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** Whether a workspace was deleted, or the user taken out of it, while a screen shows it. */
export function useIsGone(id: string | undefined, workspace: Workspaces | undefined): boolean {
  const [seenId, setSeenId] = useState<string>();
  if (workspace && workspace.id !== seenId) setSeenId(workspace.id);
  return !workspace && !!id && id === seenId;
}

export const NoAccess = () => <Text style={styles.notice}>No access to this workspace !!!</Text>;

const styles = StyleSheet.create({
  notice: {padding: 32, textAlign: 'center', fontSize: normalize(16), color: colors.zolvaGray},
});
