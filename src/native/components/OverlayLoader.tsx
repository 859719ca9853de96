import {ActivityIndicator, StyleSheet, View} from 'react-native';

interface Props {
  visible: boolean;
  size?: 'small' | 'large';
  color?: string;
}

/** Dims the whole screen and takes its touches while the user has to wait. */
export function OverlayLoader({visible, size = 'large', color = 'white'}: Props) {
  return visible ? (
    <View style={styles.layer} accessibilityRole="progressbar" accessibilityState={{busy: true}}>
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
