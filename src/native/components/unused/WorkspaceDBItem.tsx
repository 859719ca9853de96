import {useEffect, useState} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {useSelector} from 'react-redux';
import {databaseManager, tableNames, type Logo, type ParentObject, type Workspaces} from '@/database';
import {nothing} from '@/lib/empty';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {decode} from '@/lib/htmlEntities';
import type {RootState} from '@/store/rootReducer';
import {RoomAvatar} from '../RoomAvatar';
import {Text} from '../Text';

interface Props {
  /** The id of the workspace. */
  id: string;
  /**
   * Whether the board belongs to an item in a workspace. Then the item's path is shown instead of the
   * workspace.
   */
  isObc?: boolean;
  poc?: ParentObject;
  /** The board's picture. */
  logo?: Logo;
  /** Whether to show a pressable menu row. */
  fromMenu?: boolean;
  onPressWorkspace?: (id: string) => void;
}

/** Returns the path of an item: workspace/board/table/record. Omits parts without a name. */
export const objectPath = ({wsName, boardName, tableName, resourceTitle}: ParentObject): string =>
  [wsName, boardName, tableName, resourceTitle].filter(Boolean).join('/').trim();

/** Shows the workspace or item to which a board belongs. Later changes of the workspace aren't shown. */
export function WorkspaceDBItem({id, isObc, poc, logo, fromMenu = false, onPressWorkspace}: Props) {
  const parent = isObc ? poc : undefined;
  const marker = useSelector(({home}: RootState) => home.metaDetail);
  const [workspace, setWorkspace] = useState<Workspaces>();
  const wsId = parent ? parent.wsId : id;
  useEffect(() => {
    if (!wsId) return;
    let isShown = true;
    databaseManager.active
      .get<Workspaces>(tableNames.Workspaces)
      .find(wsId)
      .then(found => isShown && setWorkspace(found))
      .catch(nothing);
    return () => {
      isShown = false;
    };
  }, [wsId, marker]);

  const path = parent && objectPath(parent);
  const name = decode(path || workspace?.name || '');
  if (fromMenu) {
    if (!workspace?.logo) return null;
    return (
      <Pressable
        onPress={() => onPressWorkspace?.(workspace.id)}
        accessibilityRole="button"
        style={({pressed}) => [styles.menuRow, pressed && styles.pressed]}
      >
        <RoomAvatar boardIcon={workspace.logo} size={22} showCircle={false} />
        <Text numberOfLines={1} style={styles.menuName}>
          {name}
        </Text>
      </Pressable>
    );
  }
  if (!name) return null;
  const picture = path ? logo : workspace?.logo;
  return (
    <View style={styles.row}>
      {picture && <RoomAvatar boardIcon={picture} size={normalize(15)} showCircle={false} />}
      <Text numberOfLines={1} ellipsizeMode="middle" style={styles.name}>
        {name}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 4},
  name: {flexShrink: 1, fontSize: normalize(12), color: colors.zolvaGray},
  menuRow: {flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 46, paddingHorizontal: 12},
  menuName: {flexShrink: 1, fontSize: normalize(15), color: colors.color_202124},
  pressed: {opacity: 0.5},
});
