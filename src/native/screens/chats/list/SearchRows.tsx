import {Pressable, StyleSheet, View} from 'react-native';
import {RoomAvatar} from '@/components/RoomAvatar';
import {spokenLongPress} from '@/components/SpokenArea';
import {SvgIcon} from '@/components/SvgIcon';
import {useObserved} from '@/components/useObserved';
import type {Boards, Workspaces} from '@/database';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {decode} from '@/lib/htmlEntities';
import {HighlightedText} from './HighlightedText';
import {observeTitle} from '@/components/chats/boardTitle';

const ICONS = new Map([
  ['table', {name: 'TableAppMeta', width: 20, height: 20}],
  ['document', {name: 'DocMetaBlue', width: 20, height: 20}],
  ['embeddedweb', {name: 'EmbededWebIcon'}],
  ['directChat', {name: 'CommentIcon', width: 22, height: 22, color: colors.color_202124}],
  ['groupChat', {name: 'CommentIcon', width: 24, height: 24, color: 'black'}],
  ['discussion', {name: 'DRIcon', width: 24, height: 24, color: colors.color_202124}],
]);
const WITHOUT_MESSAGES = ['table', 'document'];

interface BoardProps {
  board: Boards;
  searchWord: string;
  onThreadClick: (thread: {board: Boards}) => void;
  onLongPress: (board: Boards) => void;
}

/** The search result for a chat, room, document or table. */
export function MetaSearchItem({board, searchWord, onThreadClick, onLongPress}: BoardProps) {
  const title = useObserved(() => observeTitle(board), [board]);
  if (title === undefined) return null;
  const hold = WITHOUT_MESSAGES.includes(board.type) ? undefined : () => onLongPress(board);
  return (
    <Pressable
      onPress={() => onThreadClick({board})}
      onLongPress={hold}
      {...spokenLongPress(hold)}
      accessibilityRole="button"
      style={({pressed}) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.icon}>
        <SvgIcon {...(ICONS.get(board.type) ?? {name: 'TableAppMeta'})} />
      </View>
      <HighlightedText text={title} word={searchWord} style={styles.title} matchStyle={styles.match} />
    </Pressable>
  );
}

interface WorkspaceProps {
  workspace: Workspaces;
  searchWord: string;
  onPressWorkspace: (id: string) => void;
}

export const WorkspaceMetaSearchItem = ({workspace, searchWord, onPressWorkspace}: WorkspaceProps) => (
  <Pressable
    onPress={() => onPressWorkspace(workspace.id)}
    accessibilityRole="button"
    style={({pressed}) => [styles.row, pressed && styles.pressed]}
  >
    <View style={styles.icon}>
      <RoomAvatar boardIcon={workspace.logo} size={22} showCircle={false} />
    </View>
    <HighlightedText
      text={decode(workspace.name)}
      word={searchWord}
      style={styles.title}
      matchStyle={styles.match}
    />
  </Pressable>
);

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 48, paddingHorizontal: 16},
  pressed: {backgroundColor: 'rgba(0,0,0,0.05)'},
  icon: {width: 24, alignItems: 'center'},
  title: {flexShrink: 1, fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  match: {fontWeight: '700'},
});
