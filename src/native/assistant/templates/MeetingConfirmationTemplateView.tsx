import {format} from 'date-fns/format';
import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {useTimeZone} from '@/components/useMinute';
import {colors} from '@/lib/colors';
import {spanOf} from '@/lib/days';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {BotTextView} from './BotMessageText';
import {frames} from './templateParts';
import type {TemplateProps} from './templateProps';
import {spanText} from './times';

const dayOfSlot = (moment: number) => format(moment, 'EEE, MMM d');

function Slots({slots}: {slots: unknown[]}) {
  useTimeZone();
  const spans = slots.flatMap(slot => spanOf(slot) ?? []);
  return (
    <>
      {spans.length !== 1 && <Text style={styles.heading}>Selected Slots</Text>}
      {spans.map((span, index) => (
        <Text key={index} style={styles.text}>
          {spanText(span, dayOfSlot)}
        </Text>
      ))}
    </>
  );
}

function Meeting({meeting}: {meeting: Fields}) {
  const where = textOf(meeting.where);
  const guest = objectsOf<Fields>(meeting.attendees)?.[0];
  const name = [guest?.firstName, guest?.lastName].map(textOf).filter(Boolean).join(' ');
  return (
    <View style={[frames.thin, styles.box]}>
      <Text style={styles.title}>{textOf(meeting.title)}</Text>
      {Array.isArray(meeting.slots) && <Slots slots={meeting.slots} />}
      {!!where?.trim() && <Text style={styles.text}>{where}</Text>}
      {!!name && <Text style={styles.text}>{name}</Text>}
    </View>
  );
}

/** The meetings that the assistant has arranged. */
export function MeetingConfirmationTemplateView({
  meetingsPayload,
}: TemplateProps & {meetingsPayload?: Fields}) {
  const [payload] = useState(meetingsPayload);
  return (
    <View style={styles.template}>
      <BotTextView text={payload?.text} />
      {objectsOf<Fields>(payload?.elements)?.map((meeting, index) => (
        <Meeting key={index} meeting={meeting} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  template: {gap: 8},
  box: {gap: 4, padding: 12},
  title: {fontSize: normalize(15), fontWeight: '600', color: colors.color_202124},
  heading: {fontSize: normalize(13), fontWeight: '600', color: colors.zolvaGray},
  text: {fontSize: normalize(14), color: colors.zolvaGray},
});
