import {Component} from 'react';
import {Animated, Easing, StyleSheet} from 'react-native';
import {colors} from '@/lib/colors';
import {isWeb} from '@/platform/flags';

const SIZE = 150;
const DURATION_MS = 2500;

/** Rings that spread from the middle. Each call of `pulse` starts a new one. */
export class Ripples extends Component<object, {rings: Animated.Value[]}> {
  state = {rings: [] as Animated.Value[]};

  pulse = () => {
    const ring = new Animated.Value(0);
    this.setState(({rings}) => ({rings: [...rings, ring]}));
    Animated.timing(ring, {
      toValue: 1,
      duration: DURATION_MS,
      easing: Easing.out(Easing.ease),
      useNativeDriver: !isWeb,
    }).start(({finished}) => {
      if (finished) this.setState(({rings}) => ({rings: rings.filter(other => other !== ring)}));
    });
  };

  componentWillUnmount() {
    this.state.rings.forEach(ring => ring.stopAnimation());
  }

  render() {
    return this.state.rings.map((ring, index) => (
      <Animated.View
        key={index}
        style={[
          styles.ring,
          {
            opacity: ring.interpolate({inputRange: [0, 1], outputRange: [0.35, 0]}),
            transform: [{scale: ring.interpolate({inputRange: [0, 1], outputRange: [0.4, 1]})}],
          },
        ]}
      />
    ));
  }
}

const styles = StyleSheet.create({
  ring: {
    position: 'absolute',
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    backgroundColor: colors.blue,
    pointerEvents: 'none',
  },
});
