import {StyleSheet, View} from 'react-native';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {accountStore} from '@/database';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {MarkdownText} from '../templates/MarkdownText';
import {homeCardStyles} from './HomeCard';

export function getGreetingMsz(hour = new Date().getHours()): string {
  if (hour < 4 || hour > 22) return 'Time for bed';
  if (hour < 12) return 'Good morning';
  return hour < 16 ? 'Good afternoon' : 'Good evening';
}

/** Returns a sentence about how busy the day is. */
export function getMsz(totalMeetingMin?: number): string {
  if (!totalMeetingMin) return 'Hurray! No meetings for the day...';
  if (totalMeetingMin <= 120) return 'Light day with brief meetings';
  return totalMeetingMin <= 300 ? 'It’s a typical meeting day...' : 'Buckle up… It’s a hectic meeting day';
}

export function GreetingWidget({totalMeetingMin}: {totalMeetingMin?: number}) {
  const name = accountStore.getUserName()?.trim();
  return (
    <View style={[homeCardStyles.card, styles.card]}>
      <View style={styles.drawing}>
        <SvgIcon name="Greeting_widget" width={90} height={90} />
      </View>
      <View style={styles.lines}>
        {!!name && (
          <Text accessibilityRole="header" numberOfLines={2} style={styles.title}>
            {`${getGreetingMsz()},\n${name}`}
          </Text>
        )}
        <MarkdownText text={getMsz(totalMeetingMin)} numberOfLines={2} style={styles.load} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {flexDirection: 'row', alignItems: 'center', gap: 16},
  drawing: {width: 80, alignItems: 'center'},
  lines: {flex: 1, gap: 6},
  title: {fontSize: normalize(18), fontWeight: 'bold', color: colors.color_202124},
  load: {fontSize: normalize(14), color: colors.zolvaGray},
});
