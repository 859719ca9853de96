import {StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Icon} from './Icon';

/** A pencil at the corner of a picture. It shows that a tap changes the picture. */
export const EditBadge = () => (
  <View style={styles.badge}>
    <Icon name="edit" size={normalize(12)} color="white" />
  </View>
);

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    right: -6,
    bottom: -4,
    width: 24,
    height: 24,
    borderRadius: 12,
    borderWidth: 2,
    borderColor: 'white',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.blue,
  },
});
