import {StyleSheet, TouchableOpacity, type StyleProp, type ViewStyle} from 'react-native';
import {t} from '@/i18n';
import {emptyObject, nothing} from '@/lib/empty';
import {normalize} from '@/lib/normalize';
import {Icon} from './Icon';

interface Props {
  onPress?: () => void;
  /** In place of the built-in spacing. */
  viewStyle?: StyleProp<ViewStyle>;
  color?: string;
  appendStyles?: StyleProp<ViewStyle>;
}

/** The app's back arrow. */
export default function BackButton({
  onPress = nothing,
  viewStyle = styles.spacing,
  color = '#202124',
  appendStyles = emptyObject,
}: Props) {
  return (
    <TouchableOpacity
      onPress={() => onPress()}
      style={[viewStyle, styles.reach, appendStyles]}
      accessibilityRole="button"
      accessibilityLabel={t('Back')}
    >
      <Icon name="qn-left_direction" size={normalize(25)} color={color} />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  spacing: {paddingHorizontal: 18, paddingVertical: 13, flexDirection: 'row'},
  // More room to touch; the negative margins leave the arrow where it is.
  reach: {
    borderLeftWidth: 10,
    borderTopWidth: 9,
    borderBottomWidth: 9,
    borderColor: 'transparent',
    marginLeft: -10,
    marginVertical: -9,
  },
});
