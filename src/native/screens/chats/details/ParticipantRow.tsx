import {StyleSheet, View} from 'react-native';
import {Avatar} from '@/components/Avatar';
import {Text} from '@/components/Text';
import {DeleteThread} from '@/components/threads/swipeFaces';
import {SwipeRow} from '@/components/threads/SwipeRow';
import type {Contacts} from '@/database';
import {colors} from '@/lib/colors';
import {getUserId} from '@/lib/currentUser';
import {fullName} from '@/lib/names';
import {normalize} from '@/lib/normalize';

interface Props {
  person: Contacts;
  isOwner: boolean;
  /** Only those who can be taken out of the group have it. */
  onRemove?: () => void;
}

/** A member of a group; a swipe uncovers the button that takes them out. */
export function ParticipantRow({person, isOwner, onRemove}: Props) {
  const {id, fN, emailId, icon, color} = person;
  const name = id === getUserId() ? 'You' : fullName(person);
  const role = isOwner ? 'Owner' : 'Member';
  const row = (
    <View
      accessible
      accessibilityLabel={[name, emailId, role].join(', ')}
      accessibilityActions={onRemove && [{name: 'remove', label: 'Remove'}]}
      onAccessibilityAction={onRemove}
      style={styles.row}
    >
      <Avatar rad={40} name={fN} color={color} profileIcon={icon} userId={id} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={1} style={styles.quiet}>
          {emailId}
        </Text>
      </View>
      <Text style={styles.quiet}>{role}</Text>
    </View>
  );
  if (!onRemove) return row;
  const remove = {
    key: 'remove',
    color: colors.color_DD3646,
    face: <DeleteThread text="Remove" />,
    onPress: onRemove,
  };
  return (
    <SwipeRow buttons={() => [remove]} count={1}>
      {row}
    </SwipeRow>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 16,
    backgroundColor: 'white',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: '#DADCE0',
  },
  texts: {flex: 1, gap: 2},
  name: {fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  quiet: {fontSize: normalize(13), color: colors.zolvaGray},
});
