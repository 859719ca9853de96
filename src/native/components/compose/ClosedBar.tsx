import {Pressable, StyleSheet, View} from 'react-native';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {showToast} from '@/lib/toast';
import {copyText} from '@/platform/clipboard';
import {Text} from '../Text';

interface Props {
  reason: string;
  /** What was typed before. */
  written: string;
}

const copy = async (text: string) => {
  if (await copyText(text)) showToast(t('Copied'));
};

/** Stands where nothing can be written any more. */
export const ClosedBar = ({reason, written}: Props) => (
  <View>
    {!!reason && (
      <Text translate style={styles.reason}>
        {reason}
      </Text>
    )}
    {!!written.trim() && (
      <View style={styles.written}>
        <Text selectable numberOfLines={5} style={styles.text}>
          {written}
        </Text>
        <Pressable
          onPress={() => copy(written)}
          accessibilityRole="button"
          style={({pressed}) => [styles.copy, pressed && styles.pressed]}
        >
          <Text translate style={styles.copyText}>
            Copy
          </Text>
        </Pressable>
      </View>
    )}
  </View>
);

const styles = StyleSheet.create({
  reason: {
    padding: 16,
    textAlign: 'center',
    fontSize: normalize(14),
    fontWeight: 'bold',
    color: colors.color_202124,
    borderTopWidth: 1,
    borderTopColor: '#E4E5E7',
  },
  written: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 15,
    borderTopWidth: 1,
    borderTopColor: '#E4E5E7',
  },
  text: {flex: 1, paddingVertical: 12, fontSize: normalize(16), color: colors.color_202124},
  copy: {minWidth: 44, minHeight: 44, paddingHorizontal: 15, justifyContent: 'center'},
  copyText: {fontSize: normalize(15), fontWeight: 'bold', color: colors.blue},
  pressed: {opacity: 0.5},
});
