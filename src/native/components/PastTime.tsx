import type {StyleProp, TextStyle} from 'react-native';
import {getTimeline, type Instant} from '@/lib/dates';
import {Text} from './Text';
import {useToday} from './useMinute';

interface Props {
  time?: Instant | null;
  style?: StyleProp<TextStyle>;
}

/** Tells when something happened: "9:05 AM", which becomes "Yesterday" at midnight, or a date. */
export function PastTime({time, style}: Props) {
  useToday();
  return <Text style={style}>{getTimeline(time, 'thread')}</Text>;
}
