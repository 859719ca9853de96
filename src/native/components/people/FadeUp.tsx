import {useEffect, useRef, type ReactNode} from 'react';
import {Animated, type StyleProp, type ViewStyle} from 'react-native';

interface Props {
  visible: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Slides its children down into place when `visible` becomes true, and back up when it becomes false. */
export function FadeUp({visible, style, ...rest}: Props) {
  const shown = useRef(new Animated.Value(visible ? 1 : 0)).current;
  const wasVisible = useRef(visible);
  useEffect(() => {
    if (visible === wasVisible.current) return;
    wasVisible.current = visible;
    Animated.timing(shown, {toValue: visible ? 1 : 0, duration: 500, useNativeDriver: false}).start();
  }, [shown, visible]);
  const opacity = shown.interpolate({inputRange: [0, 0.5, 1], outputRange: [0, 1, 1]});
  const top = shown.interpolate({inputRange: [0, 1], outputRange: [-100, 0]});
  return <Animated.View {...rest} style={[style, {opacity, top}]} />;
}
