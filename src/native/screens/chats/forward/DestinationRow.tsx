import {PureComponent} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {Avatar} from '@/components/Avatar';
import {Icon} from '@/components/Icon';
import {RoomAvatar} from '@/components/RoomAvatar';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {useStoredRecord} from '@/components/useStoredRecord';
import {tableNames, type Boards, type Workspaces} from '@/database';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {contactRowStyles as buttons} from './contactRowStyles';
import type {Destination} from './destination';

interface Props {
  board: Boards;
  row: Destination;
  isSent: boolean;
  onSend: (board: Boards) => void;
}

/** A chat or room with a "Send" button. */
export class DestinationRow extends PureComponent<Props> {
  private send = () => this.props.onSend(this.props.board);

  render() {
    const {row, isSent} = this.props;
    const {title, subtitle, avatar, wsId} = row;
    return (
      <View style={styles.row}>
        <View style={styles.picture}>
          {avatar ? <Avatar {...avatar} /> : <SvgIcon name="DR_Icon" width={52} height={52} />}
        </View>
        <View style={styles.texts}>
          {wsId ? (
            <WorkspaceBoardTitle wsId={wsId} boardName={title} />
          ) : (
            title !== '' && <Title text={title} />
          )}
          <Text numberOfLines={1} style={styles.subtitle}>
            {subtitle}
          </Text>
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${isSent ? 'Sent' : 'Send'} to ${title}`}
          hitSlop={8}
          onPress={this.send}
          style={({pressed}) => [buttons.send, (isSent || pressed) && buttons.sent]}
        >
          {({pressed}) => (
            <Text style={[buttons.sendText, (isSent || pressed) && buttons.sentText]}>
              {isSent ? 'Sent' : 'Send'}
            </Text>
          )}
        </Pressable>
      </View>
    );
  }
}

const Title = ({text}: {text: string}) => (
  <Text numberOfLines={1} style={styles.title}>
    {text}
  </Text>
);

/** The logo of a workspace, followed by the name of a room in it. */
export function WorkspaceBoardTitle({wsId, boardName = ''}: {wsId: string; boardName?: string}) {
  const workspace = useStoredRecord<Workspaces>(tableNames.Workspaces, wsId, ['logo']);
  return (
    <View style={styles.line}>
      {workspace?.logo && (
        <>
          <RoomAvatar boardIcon={workspace.logo} size={15} showCircle={false} />
          <Icon name="Right_Direction" size={15} color={colors.zolvaGray} />
        </>
      )}
      <Title text={boardName} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 68,
    paddingHorizontal: 16,
    paddingVertical: 8,
    backgroundColor: 'white',
  },
  picture: {width: 52, alignItems: 'center'},
  texts: {flex: 1, gap: 3},
  line: {flexDirection: 'row', alignItems: 'center', gap: 5},
  title: {flexShrink: 1, fontSize: normalize(16), fontWeight: 'bold', color: colors.color_202124},
  subtitle: {fontSize: normalize(13), color: colors.zolvaGray},
});
