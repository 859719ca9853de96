import {StyleSheet, View} from 'react-native';
import {Avatar} from '@/components/Avatar';
import {FirstItems} from '@/components/FirstItems';
import {Text} from '@/components/Text';
import {accountStore, type Contacts} from '@/database';
import {colors} from '@/lib/colors';
import type {EventAttendee} from '@/lib/meetings';
import {personName, shortName} from '@/lib/names';
import {normalize} from '@/lib/normalize';

interface Props {
  guests: readonly EventAttendee[];
  /** The contact of each guest, in the same order, or null if the guest isn't a known contact. */
  contacts: readonly (Contacts | null)[];
}

const FIRST = 4;

const nameOf = ({self, emailId}: EventAttendee, contact: Contacts | null) => {
  if (self || emailId === accountStore.getEmailId()) return 'You';
  return personName(contact) || emailId;
};

/** Shows the guests of a meeting. A long list shows only the first guests until the user asks for more. */
export const GuestList = ({guests, contacts}: Props) => (
  <View>
    <FirstItems items={guests} first={FIRST}>
      {(guest, index) => {
        const contact = contacts[index] ?? null;
        return (
          <View key={guest.emailId} style={styles.guest}>
            <Avatar
              meeting
              status={guest.status}
              rad={40}
              textSize={normalize(16)}
              name={shortName(contact) || guest.emailId}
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
      }}
    </FirstItems>
  </View>
);

const styles = StyleSheet.create({
  guest: {flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 54},
  texts: {flex: 1, gap: 2},
  name: {fontSize: normalize(15), color: colors.color_202124},
  role: {fontSize: normalize(13), color: colors.zolvaGray},
});
