import {StyleSheet, View} from 'react-native';
import Svg, {Circle} from 'react-native-svg';
import {Text} from '@/components/Text';
import {normalize} from '@/lib/normalize';

const SIZE = 80;
const THICKNESS = 5;
const RADIUS = (SIZE - THICKNESS) / 2;
const LENGTH = 2 * Math.PI * RADIUS;

/** Shows a progress from 0 to 1. */
export const ProgressRing = ({progress}: {progress: number}) => (
  <View style={styles.ring} accessibilityRole="progressbar">
    <Svg width={SIZE} height={SIZE} style={StyleSheet.absoluteFill}>
      {[
        {opacity: 0.25, offset: 0},
        {opacity: 1, offset: LENGTH * (1 - progress)},
      ].map(({opacity, offset}) => (
        <Circle
          key={opacity}
          cx={SIZE / 2}
          cy={SIZE / 2}
          r={RADIUS}
          fill="none"
          stroke="white"
          strokeWidth={THICKNESS}
          strokeOpacity={opacity}
          strokeDasharray={LENGTH}
          strokeDashoffset={offset}
          rotation={-90}
          origin={`${SIZE / 2}, ${SIZE / 2}`}
        />
      ))}
    </Svg>
    <Text style={styles.text}>{Math.round(progress * 100)}%</Text>
  </View>
);

const styles = StyleSheet.create({
  ring: {width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center'},
  text: {color: 'white', fontSize: normalize(16), fontWeight: '600', fontVariant: ['tabular-nums']},
});
