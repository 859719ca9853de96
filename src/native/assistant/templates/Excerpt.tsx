import {type ReactNode} from 'react';
import {StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import type {Fields} from '@/lib/fromOthers';
import {frames} from './templateParts';
import {STYLE_CONSTANTS} from './templateConstants';
import {Touch} from './Touch';

/** The row "View more" at the end of a shortened list. It opens the full list. */
export const ViewMoreRow = ({onPress, color}: {onPress: () => void; color?: string}) => (
  <Touch onPress={onPress} style={styles.more}>
    <Text style={[styles.text, !!color && {color}]}>View more</Text>
    <Icon name="Right_Direction" size={16} color="black" />
  </Touch>
);

interface Props {
  records?: Fields[];
  limit: number;
  /** Renders a record. The field `index` is its position in the list. */
  renderRecord: (record: Fields) => ReactNode;
  onMore: () => void;
  style?: StyleProp<ViewStyle>;
}

/** The first entries of a list, with a link to the full list. */
export const Excerpt = ({records = [], limit, renderRecord, onMore, style}: Props) => (
  <View style={[frames.thin, style]}>
    {records.slice(0, limit).map((record, index) => (
      <View key={index} style={styles.record}>
        {renderRecord({...record, index})}
      </View>
    ))}
    {records.length > limit && <ViewMoreRow onPress={onMore} />}
  </View>
);

const styles = StyleSheet.create({
  record: {borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: STYLE_CONSTANTS.COLOR},
  more: {flexDirection: 'row', alignItems: 'center', minHeight: 44, paddingHorizontal: 12, gap: 8},
  text: {flex: 1, fontSize: STYLE_CONSTANTS.TEXT_SIZE, color: STYLE_CONSTANTS.TEXT_COLOR},
});
