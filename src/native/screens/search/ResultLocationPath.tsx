import {useEffect, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {RoomAvatar} from '@/components/RoomAvatar';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {databaseManager, tableNames, type Workspaces} from '@/database';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {decode} from '@/lib/htmlEntities';
import {unmarked} from './markedRuns';

interface Props {
  /** The id of the workspace. */
  id?: string;
  type?: 'workspace' | 'boldWorkspace';
  /** The name of the workspace as HTML, for a workspace that may not be stored. */
  title?: string;
  /** The type of the search result. */
  subType?: string;
  boardName?: string;
  /** The name of a table in the board, despite the name of this prop. */
  taskName?: string;
}

interface ShownWorkspace {
  name: string;
  logo?: Workspaces['logo'];
}

const ICONS: Record<string, {name: string; width?: number; height?: number}> = {
  table: {name: 'GreyTable'},
  task: {name: 'GreyTask'},
  document: {name: 'GreyDoc'},
  message: {name: 'GroupIcon'},
  post: {name: 'DRIcon', width: 18, height: 18},
  comment: {name: 'DRIcon', width: 18, height: 18},
};
const ObjectIcon = ({kind = ''}: {kind?: string}) => <SvgIcon {...(ICONS[kind] ?? ICONS.table)} />;

const capitalised = (word: string) => word.charAt(0).toUpperCase() + word.slice(1);

/** Returns the text shown if the board has no name. */
function kindText({type, subType = ''}: Props, workspace?: ShownWorkspace) {
  if (subType === 'groupChat') return 'Group chat';
  const isTold = !workspace?.logo && type !== 'boldWorkspace' && subType !== 'tableRows';
  return isTold ? capitalised(subType) : '';
}

/**
 * With this `key`, another workspace gets a new component. Otherwise the name of the previous workspace would
 * be shown until the new one is loaded, or even longer if the new one isn't stored.
 */
export const ResultLocationPath = (props: Props) => <Path key={props.id} {...props} />;

function Path(props: Props) {
  const {id, type = 'workspace', title, subType, boardName, taskName} = props;
  const [workspace, setWorkspace] = useState<ShownWorkspace>();
  useEffect(() => {
    let isShown = true;
    if (id) {
      databaseManager.active
        .get<Workspaces>(tableNames.Workspaces)
        .find(id)
        .then(
          ({name, logo}) => isShown && setWorkspace({name: decode(name), logo}),
          () => isShown && setWorkspace({name: unmarked(title)}),
        );
    }
    return () => {
      isShown = false;
    };
  }, [id, title]);

  const kind = boardName ? '' : kindText({...props, type}, workspace);
  return (
    <View style={styles.path}>
      {!!workspace?.name && (
        <>
          <RoomAvatar boardIcon={workspace.logo} size={16} showCircle={false} />
          <Text
            numberOfLines={1}
            ellipsizeMode="middle"
            style={[styles.name, type === 'boldWorkspace' && styles.bold]}
          >
            {workspace.name}
          </Text>
        </>
      )}
      {!!boardName && (
        <>
          {!!workspace?.name && <Separator />}
          <ObjectIcon kind={subType} />
          <Name>{boardName}</Name>
          {subType === 'comment' && (
            <>
              <Separator />
              <SvgIcon name="CommentIcon" width={14} height={14} color={colors.zolvaGray} />
              <Name>Comment</Name>
            </>
          )}
          {!!taskName && (
            <>
              <Separator />
              <ObjectIcon kind="task" />
              <Name>{taskName}</Name>
            </>
          )}
        </>
      )}
      {!!kind && <Name>{kind}</Name>}
    </View>
  );
}

const Separator = () => <Text style={styles.separator}>/</Text>;
const Name = ({children}: {children: string}) => (
  <Text numberOfLines={1} style={styles.name}>
    {decode(children)}
  </Text>
);

const styles = StyleSheet.create({
  path: {flexDirection: 'row', alignItems: 'center', gap: 5, minHeight: 20},
  name: {flexShrink: 1, fontSize: normalize(14), fontWeight: '400', color: colors.zolvaGray},
  bold: {fontSize: normalize(16), fontWeight: '600', color: colors.color_202124},
  separator: {fontSize: normalize(14), fontWeight: '500', color: colors.zolvaGray},
});
