import {FlatList, Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {getTimeline} from '@/lib/dates';
import {normalize} from '@/lib/normalize';
import type {DiscussionState} from '@/store/slices/rooms';
import {Icon} from '../Icon';
import {LoadFailed} from '../LoadFailed';
import {Text} from '../Text';
import {PersonRow} from './PersonRow';

interface Receiver {
  id: string;
  fN?: string;
  lN?: string;
  color?: string;
  icon?: string;
  deliveredAt?: number;
  readAt?: number;
}

export type PostTrace = DiscussionState['posttraceInfo'];

interface Props {
  /** The response that says who has received and read the post. Undefined until it arrives. */
  answer: PostTrace;
  onClose: () => void;
  onRetry: () => void;
}

/** The list of people who have received or read a post. */
export function PostInfo({answer, onClose, onRetry}: Props) {
  const members: Receiver[] = answer?.data?.members ?? [];
  return (
    <View style={styles.info}>
      <View style={styles.infoHeader}>
        <Text accessibilityRole="header" style={styles.infoTitle}>
          Post Info
        </Text>
        <Pressable accessibilityRole="button" accessibilityLabel="Close" hitSlop={12} onPress={onClose}>
          <Icon name="close" size={20} />
        </Pressable>
      </View>
      {answer?.isSuccess === false && <LoadFailed what="This" onRetry={onRetry} />}
      {answer?.isSuccess &&
        (members.length > 0 ? (
          <FlatList
            data={members}
            keyExtractor={(_, index) => String(index)}
            renderItem={({item}) => <ReceiverRow {...item} />}
          />
        ) : (
          <Text style={styles.noData}>No data to display</Text>
        ))}
    </View>
  );
}

function ReceiverRow({deliveredAt, readAt, ...person}: Receiver) {
  const time = readAt || deliveredAt;
  return (
    <PersonRow person={person} detail={`${getTimeline(time, 'numberDate')} - ${getTimeline(time, 'time')}`}>
      <Text style={styles.time}>{readAt ? 'Read' : 'Sent'}</Text>
    </PersonRow>
  );
}

const styles = StyleSheet.create({
  info: {flex: 1},
  infoHeader: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    padding: 16,
  },
  infoTitle: {fontSize: normalize(16), fontWeight: 'bold', color: colors.color_202124},
  noData: {textAlign: 'center', marginTop: 30, color: colors.zolvaGray, fontSize: normalize(14)},
  time: {fontSize: normalize(12), color: colors.zolvaGray},
});
