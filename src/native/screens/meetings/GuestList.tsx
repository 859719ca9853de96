import {useState} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {Avatar} from '@/components/Avatar';
import {Text} from '@/components/Text';
import {accountStore, type Contacts} from '@/database';
import {colors} from '@/lib/colors';
import type {EventAttendee} from '@/lib/meetings';
import {fullName} from '@/lib/names';
import {normalize} from '@/lib/normalize';

interface Props {
  guests: readonly EventAttendee[];
  /** Who of them is known here, in the same places. */
  contacts: readonly (Contacts | null)[];
}

const FIRST = 4;

const nameOf = ({self, emailId}: EventAttendee, contact: Contacts | null) => {
  if (self || emailId === accountStore.getEmailId()) return 'You';
  return fullName(contact) || emailId;
};

/** The guests with their answers; of many only the first, until the reader wants them all. */
export function GuestList({guests, contacts}: Props) {
  const [isWhole, setWhole] = useState(false);
  return (
    <View>
      {(isWhole ? guests : guests.slice(0, FIRST)).map((guest, index) => {
        const contact = contacts[index] ?? null;
        return (
          <View key={guest.emailId} style={styles.guest}>
            <Avatar
              meeting
              status={guest.status}
              rad={40}
              textSize={normalize(16)}
              name={contact?.fN || guest.emailId}
              profileIcon={contact?.icon || 'no-avatar'}
              color={contact?.color ?? ''}
              userId={contact?.id ?? ''}
            />
            <View style={styles.texts}>
              <Text numberOfLines={1} style={styles.name}>
                {nameOf(guest, contact)}
              </Text>
              <Text style={styles.role}>{guest.organizer ? 'Organizer' : 'Required'}</Text>
            </View>
          </View>
        );
      })}
      {guests.length > FIRST && (
        <Pressable accessibilityRole="button" onPress={() => setWhole(!isWhole)} style={styles.more}>
          <Text style={styles.link}>{isWhole ? 'See less' : 'See more'}</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  guest: {flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 54},
  texts: {flex: 1, gap: 2},
  name: {fontSize: normalize(15), color: colors.color_202124},
  role: {fontSize: normalize(13), color: colors.zolvaGray},
  more: {minHeight: 44, justifyContent: 'center', alignSelf: 'flex-start'},
  link: {fontSize: normalize(14), color: colors.blue},
});
