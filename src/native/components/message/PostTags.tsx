import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Icon} from '../Icon';
import {Text} from '../Text';

/** A small label of a post or comment, such as "Edited". */
export const Tag = ({icon, text}: {icon: string; text: string}) => (
  <View style={styles.tag}>
    <Icon name={icon} size={14} color={colors.zolvaGray} />
    <Text translate style={styles.tagText}>
      {text}
    </Text>
  </View>
);

/** Shows that the user has set a reminder. */
export const ReminderTag = ({onPress}: {onPress: () => void}) => (
  <Pressable accessibilityRole="button" hitSlop={12} onPress={onPress}>
    <Tag icon="history" text="Reminder" />
  </Pressable>
);

const styles = StyleSheet.create({
  tag: {flexDirection: 'row', alignItems: 'center', gap: 4},
  tagText: {fontSize: normalize(11), color: colors.zolvaGray},
});
