import {Pressable, StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import type {Messages} from '@/database';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

interface Props {
  selectedMessages: readonly Messages[];
  onPressAction: (messages: readonly Messages[]) => void;
}

const ACTIONS = [{icon: 'forward', label: 'Forward'}];

/** The bar with the number of selected messages and the button to forward them. It replaces the input bar. */
export default function MessageSelectionHeader({selectedMessages, onPressAction}: Props) {
  const {length} = selectedMessages;
  return (
    <View style={styles.bar}>
      <Text accessibilityLiveRegion="polite" style={styles.count}>
        {` ${length} ${length > 1 ? 'Messages selected' : 'Message selected'}`}
      </Text>
      {ACTIONS.map(({icon, label}) => (
        <Pressable
          key={icon}
          accessibilityRole="button"
          accessibilityLabel={t(label)}
          onPress={() => onPressAction(selectedMessages)}
          style={({pressed}) => [styles.action, pressed && styles.pressed]}
        >
          <Icon name={icon} size={24} color={colors.color_202124} />
        </Pressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 50,
    paddingHorizontal: 12,
    backgroundColor: 'white',
    boxShadow: '0 -1px 4px rgba(32, 33, 36, 0.16)',
  },
  count: {flex: 1, fontSize: normalize(15), fontWeight: '500', color: colors.color_202124},
  action: {width: 48, height: 50, alignItems: 'center', justifyContent: 'center'},
  pressed: {opacity: 0.5},
});
