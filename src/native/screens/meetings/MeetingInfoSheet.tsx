import {useImperativeHandle, useRef, useState, type Ref} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {BottomUpModal} from '@/components/BottomUpModal';
import {Icon} from '@/components/Icon';
import {SheetTitle} from '@/components/SheetTitle';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import type {CalendarEvent} from '@/lib/meetings';
import {normalize} from '@/lib/normalize';
import {openLink} from '@/platform/links';
import {copyMeetingLink} from './copyMeetingLink';

export interface MeetingInfoHandle {
  openModal(event: CalendarEvent): void;
}

/** The index of the telephone number in the list of ways to join a conference. */
const PHONE = 2;

const dial = (number = '') => void openLink(`tel:${number.replace(/[^\d+*#,;]/g, '')}`);

/** Shows the link and the telephone number of an online meeting. */
export function MeetingInfoSheet({ref}: {ref: Ref<MeetingInfoHandle>}) {
  const sheet = useRef<BottomUpModal>(null);
  const [event, setEvent] = useState<CalendarEvent>();
  useImperativeHandle(ref, () => ({
    openModal(shown) {
      setEvent(shown);
      sheet.current?.open();
    },
  }));
  const link = event?.meetJoin?.meetingUrl;
  const phone = event?.conferenceData?.meetPoints?.[PHONE];
  return (
    <BottomUpModal ref={sheet} height={300}>
      <SheetTitle>More info</SheetTitle>
      <View style={styles.body}>
        <Text style={styles.label}>Joining Info</Text>
        <View style={styles.row}>
          <Pressable accessibilityRole="link" onPress={() => openLink(link)} style={styles.linkBox}>
            <Text numberOfLines={2} style={styles.link}>
              {link}
            </Text>
          </Pressable>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Copy the link"
            onPress={() => copyMeetingLink(link)}
            style={({pressed}) => [styles.copy, pressed && styles.pressed]}
          >
            <Icon name="Copy" size={normalize(22)} color={colors.zolvaGray} />
          </Pressable>
        </View>
        {!!phone?.label && (
          <>
            <Text style={styles.label}>Phone Number</Text>
            <Pressable accessibilityRole="link" onPress={() => dial(phone.label)} style={styles.phone}>
              {!!phone.regionCode && <Text style={styles.quiet}>{`(${phone.regionCode})`}</Text>}
              <Text style={styles.link}>{phone.label}</Text>
            </Pressable>
            {!!phone.pin && <Text style={styles.quiet}>{`PIN: ${phone.pin}`}</Text>}
          </>
        )}
      </View>
    </BottomUpModal>
  );
}

const styles = StyleSheet.create({
  body: {paddingHorizontal: 16, paddingTop: 12, paddingBottom: 8},
  label: {fontSize: normalize(14), fontWeight: '500', color: colors.color_202124},
  row: {flexDirection: 'row', alignItems: 'center', marginBottom: 10},
  linkBox: {flex: 1, minHeight: 44, justifyContent: 'center'},
  link: {fontSize: normalize(14), color: colors.blue},
  copy: {width: 44, height: 44, alignItems: 'center', justifyContent: 'center'},
  pressed: {opacity: 0.5},
  phone: {flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 44},
  quiet: {fontSize: normalize(14), color: colors.zolvaGray},
});
