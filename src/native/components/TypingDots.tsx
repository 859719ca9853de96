import {useEffect, useState} from 'react';
import {Animated, Easing, StyleSheet, View} from 'react-native';
import {isWeb} from '@/platform/flags';

interface Props {
  radius: number;
  gap: number;
  /** How many pixels the dots rise. */
  amplitude: number;
  color: string;
}

const DOTS = [0, 1, 2];

/** Three moving dots, which show that somebody is typing. */
export function TypingDots({radius, gap, amplitude, color}: Props) {
  const [time] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const waves = Animated.loop(
      Animated.timing(time, {toValue: 1, duration: 1200, easing: Easing.linear, useNativeDriver: !isWeb}),
    );
    waves.start();
    return () => waves.stop();
  }, [time]);
  const look = {width: 2 * radius, height: 2 * radius, borderRadius: radius, backgroundColor: color};
  return (
    <View style={[styles.dots, {gap}]} accessible accessibilityLabel="Typing">
      {DOTS.map(dot => {
        const start = 0.05 + dot * 0.15;
        const inputRange = [0, start, start + 0.15, start + 0.3, 1];
        const translateY = time.interpolate({inputRange, outputRange: [0, 0, -amplitude, 0, 0]});
        return <Animated.View key={dot} style={[look, {transform: [{translateY}]}]} />;
      })}
    </View>
  );
}

const styles = StyleSheet.create({dots: {flexDirection: 'row', paddingHorizontal: 6}});
