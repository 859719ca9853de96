import {Pressable, StyleSheet, View} from 'react-native';
import {t} from '@/i18n';
import {Icon} from '../Icon';
import {PICKER_REACTIONS, type ReactionType} from './reactions';

export const ReactionPicker = ({onChoose}: {onChoose: (reaction: ReactionType) => void}) => (
  <View style={styles.row}>
    {PICKER_REACTIONS.map(reaction => (
      <Pressable
        key={reaction}
        accessibilityRole="button"
        accessibilityLabel={t(reaction)}
        onPress={() => onChoose(reaction)}
        style={({pressed}) => pressed && styles.pressed}
      >
        <Icon name={reaction} size={50} />
      </Pressable>
    ))}
  </View>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: 24,
    paddingTop: 20,
    paddingBottom: 12,
  },
  pressed: {opacity: 0.5},
});
