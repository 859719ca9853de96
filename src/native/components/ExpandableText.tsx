import {useState} from 'react';
import {Pressable, StyleSheet, View, type StyleProp, type TextStyle} from 'react-native';
import {Text} from './Text';

interface Props {
  text: string;
  style?: StyleProp<TextStyle>;
  toggleStyle?: StyleProp<TextStyle>;
  /** Shown while folded. */
  lines?: number;
}

/** A text that folds to its first lines, where it has more. */
export function ExpandableText({text, style, toggleStyle, lines = 2}: Props) {
  const [isUnfolded, setUnfolded] = useState(false);
  const [heights, setHeights] = useState({whole: 0, folded: 0});
  const measure = (name: keyof typeof heights) => (event: {nativeEvent: {layout: {height: number}}}) => {
    const {height} = event.nativeEvent.layout;
    setHeights(known => (known[name] === height ? known : {...known, [name]: height}));
  };
  const isCut = heights.folded > 0 && heights.whole > heights.folded + 1;
  return (
    <View>
      <Text style={style} numberOfLines={isUnfolded ? undefined : lines}>
        {text}
      </Text>
      {/* Not every platform tells how many lines a text has, but all tell how high it is. */}
      <View
        style={styles.measure}
        aria-hidden
        importantForAccessibility="no-hide-descendants"
        pointerEvents="none"
      >
        <Text style={style} onLayout={measure('whole')}>
          {text}
        </Text>
        <Text style={style} numberOfLines={lines} onLayout={measure('folded')}>
          {text}
        </Text>
      </View>
      {isCut && (
        <Pressable onPress={() => setUnfolded(!isUnfolded)} accessibilityRole="button" style={styles.toggle}>
          <Text style={toggleStyle}>{isUnfolded ? 'Know Less' : 'Know More'}</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  measure: {position: 'absolute', left: 0, right: 0, opacity: 0},
  toggle: {alignSelf: 'flex-start', minHeight: 44, justifyContent: 'center'},
});
