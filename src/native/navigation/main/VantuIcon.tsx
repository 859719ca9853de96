import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

/** The assistant's icon, with a count if there is one. */
export function VantuIcon({number, size = 34}: {number?: string | number; size?: number}) {
  const count = Number(number);
  return (
    <View>
      <Icon name="vantu" size={size} color={colors.blue} />
      {count > 0 && (
        <View style={styles.bubble}>
          <Text style={styles.number}>{count > 999 ? '999+' : count}</Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    position: 'absolute',
    top: -4,
    left: 20,
    minWidth: 18,
    paddingHorizontal: 4,
    borderRadius: 9,
    alignItems: 'center',
    backgroundColor: colors.color_DD3646,
  },
  number: {fontSize: normalize(10), fontWeight: '700', color: 'white'},
});
