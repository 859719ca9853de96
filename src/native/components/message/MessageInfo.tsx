import {FlatList, Pressable, StyleSheet, View} from 'react-native';
import {Icon} from '../Icon';
import {LoadFailed} from '../LoadFailed';
import {Loader} from '../Loader';
import {messageBubbleStyles} from './messageBubbleStyles';
import {Text} from '../Text';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {getTimeline} from '@/lib/dates';
import {normalize} from '@/lib/normalize';
import {isAndroid} from '@/platform/flags';
import {PersonRow} from './PersonRow';

/** Whether one recipient has received and read the message. */
export interface Receipt {
  recipient: {_id: string; firstName?: string; lastName?: string; profColour?: string; profImage?: string};
  readReceipt?: {deliveredAt?: number | null; readAt?: number | null};
  sentOn: number;
}

/** The response to the request for the receipts of a message. Undefined until it arrives. */
export type TraceInfo = {isSuccess: boolean; data?: Receipt[]} | undefined;

function ReceiptRow({receipt: {recipient, readReceipt, sentOn}}: {receipt: Receipt}) {
  const {readAt, deliveredAt} = readReceipt ?? {};
  const time = readAt || deliveredAt || sentOn;
  const {_id: id, firstName: fN, lastName: lN, profColour: color, profImage: icon} = recipient;
  return (
    <PersonRow
      person={{id, fN, lN, color, icon}}
      detail={`${getTimeline(time, 'numberDate')} - ${getTimeline(time, 'time')}`}
    >
      <Text translate style={styles.state}>
        {readAt ? 'Read' : deliveredAt ? 'Delivered' : 'Sent'}
      </Text>
    </PersonRow>
  );
}

interface Props {
  info: TraceInfo;
  onClose: () => void;
  onRetry: () => void;
}

/** The list of people who have received or read a message. */
export const MessageInfo = ({info, onClose, onRetry}: Props) => (
  <View style={styles.fill}>
    <View style={styles.header}>
      <Text
        translate
        accessibilityRole="header"
        numberOfLines={1}
        style={[messageBubbleStyles.tranceInfoTextStyle, styles.title]}
      >
        Message Info
      </Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('Close')}
        onPress={onClose}
        style={styles.close}
      >
        <Icon name="close" size={24} color={colors.color_202124} />
      </Pressable>
    </View>
    {!info ? (
      <Loader size="small" />
    ) : info.isSuccess ? (
      <FlatList
        data={info.data}
        keyExtractor={(_, index) => String(index)}
        renderItem={({item}) => <ReceiptRow receipt={item} />}
        contentContainerStyle={styles.list}
      />
    ) : (
      <LoadFailed what="This" onRetry={onRetry} />
    )}
  </View>
);

const styles = StyleSheet.create({
  fill: {flex: 1},
  header: {flexDirection: 'row', alignItems: 'center', paddingLeft: 16},
  title: {flex: 1, fontWeight: isAndroid ? 'bold' : '600'},
  close: {width: 56, height: 48, alignItems: 'center', justifyContent: 'center'},
  list: {paddingBottom: 70},
  state: {fontSize: normalize(13), color: '#989FA5'},
});
