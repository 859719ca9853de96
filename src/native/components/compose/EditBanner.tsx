import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Icon} from '../Icon';
import {keepsCursor} from '../keepsCursor';
import {Text} from '../Text';

interface Props {
  title?: string;
  /** The number of files of the edited message or post. */
  count: number;
  onEditMedia: () => void;
  onCancel: () => void;
}

/** The row above the text during an edit, with a button that cancels the edit. */
export const EditBanner = ({title, count, onEditMedia, onCancel}: Props) => (
  <View style={styles.banner}>
    <Text numberOfLines={1} style={styles.title}>
      {title}
    </Text>
    {count > 0 && (
      <Pressable accessibilityRole="button" onPress={onEditMedia} style={styles.button}>
        <Icon name="Attachment" size={normalize(16)} color="white" />
        <Text style={styles.count}>{`${count} ${count === 1 ? 'attachment' : 'attachments'}`}</Text>
      </Pressable>
    )}
    <Pressable {...keepsCursor} accessibilityRole="button" onPress={onCancel} style={styles.button}>
      <Text style={styles.cancel}>Cancel</Text>
    </Pressable>
  </View>
);

const styles = StyleSheet.create({
  banner: {flexDirection: 'row', alignItems: 'center', paddingLeft: 15, backgroundColor: colors.color_202124},
  title: {flex: 1, color: 'white', fontSize: normalize(14), fontWeight: '500'},
  button: {flexDirection: 'row', alignItems: 'center', minHeight: 44, paddingHorizontal: 12},
  count: {color: 'white', marginLeft: 4},
  cancel: {color: '#8f9091'},
});
