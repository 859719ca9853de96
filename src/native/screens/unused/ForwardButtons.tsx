import {Pressable, View} from 'react-native';
import {Text} from '@/components/Text';
import {contactRowStyles as styles} from '../chats/forward/contactRowStyles';

interface Props {
  forwardList: () => void;
  onCancle: () => void;
}

export const ForwardButtons = ({forwardList, onCancle}: Props) => (
  <View style={styles.pair}>
    <Pressable
      accessibilityRole="button"
      hitSlop={5}
      onPress={forwardList}
      style={({pressed}) => [styles.forward, pressed && styles.pressed]}
    >
      <Text style={styles.sendText}>Forward</Text>
    </Pressable>
    <Pressable
      accessibilityRole="button"
      hitSlop={5}
      onPress={onCancle}
      style={({pressed}) => [styles.cancel, pressed && styles.pressed]}
    >
      <Text style={[styles.sendText, styles.cancelText]}>Cancel</Text>
    </Pressable>
  </View>
);
