import type {StyleProp, TextStyle} from 'react-native';
import {getTimeline, type Instant} from '@/lib/dates';
import {Text} from './Text';
import {useToday} from './useMinute';

interface Props {
  time?: Instant | null;
  style?: StyleProp<TextStyle>;
}

/** Shows when something happened, such as "9:05 AM". At midnight, this changes to "Yesterday". */
export function PastTime({time, style}: Props) {
  useToday();
  return <Text style={style}>{getTimeline(time, 'thread')}</Text>;
}
