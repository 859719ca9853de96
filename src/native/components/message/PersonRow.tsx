import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import {Avatar} from '@/components/Avatar';
import {messageBubbleStyles} from '@/components/message/messageBubbleStyles';
import {Text} from '@/components/Text';

import {isAndroid} from '@/platform/flags';
import {fullName, type NamedPerson} from '@/lib/names';

interface Props {
  person: NamedPerson & {icon?: string; color?: string};
  /** Under the name. */
  detail?: string;
  children?: ReactNode;
}

/** A person in the sheets about a message. */
export const PersonRow = ({person, detail, children}: Props) => (
  <View style={styles.row}>
    <Avatar
      rad={36}
      name={fullName(person)}
      color={person.color}
      profileIcon={person.icon}
      userId={person.id ?? undefined}
    />
    <View style={styles.texts}>
      <Text numberOfLines={1} style={[messageBubbleStyles.fullNameTextStyle, styles.name]}>
        {fullName(person)}
      </Text>
      {!!detail && <Text style={styles.detail}>{detail}</Text>}
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 56, paddingHorizontal: 16},
  texts: {flex: 1, gap: 2},
  name: {fontWeight: isAndroid ? 'bold' : '500'},
  detail: {color: '#605E5C'},
});
