import {memo} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {BoardTypeIcon} from '@/components/BoardTypeIcon';
import {Icon} from '@/components/Icon';
import {RoomAvatar} from '@/components/RoomAvatar';
import {spokenLongPress} from '@/components/SpokenArea';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {tableNames, type Boards, type Workspaces} from '@/database';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {decode} from '@/lib/htmlEntities';

export type Listed = Boards | Workspaces;
export const isWorkspace = (record: Listed): record is Workspaces => record.table === tableNames.Workspaces;
export const serverIdOf = (record: Listed) => (isWorkspace(record) ? record.id : record._id);

const TILED = ['document', 'table', 'file', 'embeddedweb'];

function membersText(record: Listed): string {
  const count = record.membersCount ?? 0;
  return `${count} ${isWorkspace(record) ? 'Member' : 'Collaborator'}${count === 1 ? '' : 's'}`;
}

interface Props {
  record: Listed;
  /**
   * A new object each time the records may have changed. It makes `memo` render the row again, because a
   * changed record remains the same object.
   */
  asOf: object;
  onPress: (record: Listed) => void;
  onLongPress: (record: Listed) => void;
}

/** A row with a workspace or board. */
export const WorkspaceListItem = memo(function WorkspaceListItem({record, onPress, onLongPress}: Props) {
  const {type, logo} = record;
  const workspace = isWorkspace(record) ? record : undefined;
  const isStarred = isWorkspace(record) ? record.isWSStarred : record.star;
  const isAccount = workspace?.category === 'account';
  return (
    <Pressable
      onPress={() => onPress(record)}
      onLongPress={() => onLongPress(record)}
      {...spokenLongPress(() => onLongPress(record))}
      accessibilityRole="button"
      accessibilityLabel={[decode(record.name), membersText(record), isStarred && 'Starred']
        .filter(Boolean)
        .join(', ')}
      style={({pressed}) => [styles.row, pressed && styles.pressed]}
    >
      {TILED.includes(type) ? (
        <View style={styles.tile}>
          <BoardTypeIcon type={type} />
        </View>
      ) : (
        <View style={[styles.tile, {backgroundColor: workspace?.color || '#F1E9FB'}]}>
          <RoomAvatar boardIcon={logo} size={28} showCircle={false} />
        </View>
      )}
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {decode(record.name)}
        </Text>
        <Text numberOfLines={1} style={styles.members}>
          {membersText(record)}
        </Text>
      </View>
      {isStarred && (
        <View style={type === 'private' && styles.starOfPrivate}>
          <SvgIcon name="Star_Filled" width={16} height={16} />
        </View>
      )}
      {isAccount && <Icon name="Globe" size={24} color="#7027E5" />}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 70, paddingHorizontal: 16},
  pressed: {backgroundColor: colors.greyLight},
  tile: {width: 50, height: 50, borderRadius: 8, alignItems: 'center', justifyContent: 'center'},
  texts: {flex: 1, gap: 3},
  name: {fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  members: {fontSize: normalize(13), color: colors.zolvaGray},
  starOfPrivate: {marginLeft: 5},
});
