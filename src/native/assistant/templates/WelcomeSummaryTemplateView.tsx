import {Image} from 'expo-image';
import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {fieldsOf, objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {frames} from './templateParts';
import type {TemplateProps} from './templateProps';
import {Touch} from './Touch';

const OTHER = ['Files', '#4e74f0'];
const BADGES = new Map<unknown, string[]>([
  ['meeting', ['Day_View', '#FF784B']],
  ['meetingReq', ['MeetingCalendar', '#4e74f0']],
  ['notificationForm', ['notification', '#ffab18']],
  ['form', ['notification', '#ffab18']],
  ['overdue', ['Caution', '#ff5b6a']],
  ['email', ['email', '#23d473']],
  ['upcoming_tasks', ['Tasks', '#5158CD']],
]);

function ActionItem({item, onPress}: {item: Fields; onPress: () => void}) {
  const [icon, backgroundColor] = BADGES.get(item.iconId) ?? OTHER;
  return (
    <Touch onPress={item.payload ? onPress : undefined} style={styles.item}>
      <View style={[styles.badge, {backgroundColor}]}>
        <Icon name={icon} size={18} color="white" />
      </View>
      <Text style={styles.text}>{textOf(item.title)}</Text>
    </Touch>
  );
}

function Greeting({card}: {card: Fields}) {
  const {icon, temp} = fieldsOf(card.weather);
  return (
    <View style={styles.greeting}>
      <View style={styles.lines}>
        <Text style={styles.title}>{textOf(card.title)}</Text>
        <Text style={styles.text}>{textOf(card.message)}</Text>
      </View>
      <View>
        <Image source={textOf(icon) || null} contentFit="fill" style={styles.weather} />
        <Text style={styles.temperature}>{textOf(temp)}</Text>
      </View>
    </View>
  );
}

interface Props extends TemplateProps {
  summaryPayload?: Fields;
}

/** A summary of the user's day: a greeting, the weather, and links to meetings, tasks and notifications. */
export function WelcomeSummaryTemplateView({summaryPayload, template_type, onListItemClick}: Props) {
  const cards = objectsOf<Fields>(summaryPayload?.elements);
  if (!cards?.length) return null;
  return (
    <View style={[frames.thin, styles.box]}>
      {cards.map((card, index) => (
        <View key={index}>
          <Greeting card={card} />
          {objectsOf<Fields>(card.actionItems)?.map((item, place) => (
            <ActionItem key={place} item={item} onPress={() => onListItemClick?.(template_type, item)} />
          ))}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {borderRadius: 8, padding: 12, gap: 16},
  greeting: {flexDirection: 'row', gap: 12, marginBottom: 6},
  lines: {flex: 1, gap: 6},
  title: {fontSize: normalize(20), fontWeight: '500', color: colors.color_202124},
  text: {flexShrink: 1, fontSize: normalize(15), color: colors.color_202124},
  weather: {width: 80, height: 80},
  temperature: {fontWeight: 'bold', textAlign: 'center', textTransform: 'uppercase'},
  item: {flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44, paddingVertical: 6},
  badge: {width: 28, height: 28, borderRadius: 14, alignItems: 'center', justifyContent: 'center'},
});
