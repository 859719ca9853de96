import type {StyleProp, TextStyle} from 'react-native';
import {getTimeline, type Instant} from '@/lib/dates';
import {Text} from './Text';
import {useMinute} from './useMinute';

interface Props {
  time?: Instant | null;
  style?: StyleProp<TextStyle>;
}

/** Tells when something happened: "9:05 AM", which becomes "Yesterday" at midnight, or a date. */
export function PastTime({time, style}: Props) {
  useMinute();
  return <Text style={style}>{getTimeline(time, 'thread')}</Text>;
}
