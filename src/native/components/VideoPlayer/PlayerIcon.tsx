import {Pressable, StyleSheet, type StyleProp, type ViewStyle} from 'react-native';
import Svg, {Path} from 'react-native-svg';
import {iconPaths} from './iconPaths';

export type PlayerIconName = keyof typeof iconPaths;

export const PlayerIcon = ({name, size = 22}: {name: PlayerIconName; size?: number}) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
    <Path
      d={iconPaths[name]}
      fill={name === 'play' || name === 'pause' || name === 'dot' ? 'white' : 'none'}
      stroke="white"
      strokeWidth={1.8}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

interface ButtonProps {
  name: PlayerIconName;
  label: string;
  size?: number;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

export const PlayerButton = ({name, label, size, onPress, style}: ButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={6}
    onPress={onPress}
    style={({pressed}) => [styles.button, style, pressed && styles.pressed]}
  >
    <PlayerIcon name={name} size={size} />
  </Pressable>
);

const styles = StyleSheet.create({
  button: {width: 40, height: 40, alignItems: 'center', justifyContent: 'center'},
  pressed: {opacity: 0.5},
});
