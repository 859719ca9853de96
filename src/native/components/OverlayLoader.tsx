import {ActivityIndicator, StyleSheet, View} from 'react-native';
import {t} from '@/i18n';

interface Props {
  visible: boolean;
  size?: 'small' | 'large';
  color?: string;
}

/** Covers the whole screen with a loading indicator and blocks all touches. */
export function OverlayLoader({visible, size = 'large', color = 'white'}: Props) {
  return visible ? (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={t('Loading')}
      accessibilityViewIsModal
      style={styles.layer}
    >
      <ActivityIndicator size={size} color={color} />
    </View>
  ) : null;
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    left: 0,
    top: 0,
    width: '100%',
    height: '100%',
    zIndex: 999999,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#00000033',
  },
});
