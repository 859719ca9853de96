import {useState} from 'react';
import {Pressable, StyleSheet, View, type StyleProp, type TextStyle} from 'react-native';
import {Text} from './Text';

interface Props {
  text: string;
  style?: StyleProp<TextStyle>;
  toggleStyle?: StyleProp<TextStyle>;
  /** How many lines are visible until the user expands the text. */
  lines?: number;
}

/** A text that shows only its first lines, with a button to show the rest. */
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
      {/* Two invisible copies measure the height of the whole and the shortened text, because not every
          platform reports the number of lines. */}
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
