import {useRef, useState, type ReactNode} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import Swipeable, {type SwipeableMethods} from 'react-native-gesture-handler/ReanimatedSwipeable';
import Animated, {useAnimatedStyle, type SharedValue} from 'react-native-reanimated';

export interface SwipeButton {
  key: string;
  color: string;
  /** What the button shows, such as `MuteThread`. */
  face: ReactNode;
  onPress: () => void;
}

const BUTTON_WIDTH = 90;

let touched: SwipeableMethods | undefined;

/** Closes the row that a swipe has left open, unless it is this one. */
export function closeRow(except?: SwipeableMethods | null) {
  if (touched && touched !== except) touched.close();
  touched = except ?? undefined;
}

let swiped = false;
const swipeStarts = () => {
  swiped = true;
};
/** Whether the touch that ends has moved a row. Browsers take it for a press, which hosts then ignore. */
export const hasSwiped = () => swiped;

interface Props {
  /** From left to right, along the row's right edge. */
  buttons: () => SwipeButton[];
  /** How many `buttons` gives. */
  count: number;
  buttonWidth?: number;
  children: ReactNode;
}

/** A row with buttons behind it, which a swipe to the left uncovers. One row at a time is open. */
export function SwipeRow({buttons, count, buttonWidth = BUTTON_WIDTH, children}: Props) {
  const row = useRef<SwipeableMethods>(null);
  // Long lists have hundreds of rows, and few are ever touched: only those get their buttons.
  const [isTouched, setTouched] = useState(false);
  const touch = () => {
    swiped = false;
    setTouched(true);
    closeRow(row.current);
  };

  const renderButtons = (progress: SharedValue<number>) => (
    <View style={{width: count * buttonWidth}}>
      {isTouched && (
        <View style={styles.strip} aria-hidden importantForAccessibility="no-hide-descendants">
          {buttons().map(({key, ...button}, index) => (
            <SlidingButton
              key={key}
              {...button}
              width={buttonWidth}
              progress={progress}
              from={(count - index) * buttonWidth}
            />
          ))}
        </View>
      )}
    </View>
  );
  return (
    // A mouse is no touch, and phones know no pointers.
    <View onTouchStart={touch} onPointerDown={touch}>
      <Swipeable
        ref={row}
        friction={1.5}
        rightThreshold={10}
        overshootLeft={false}
        overshootRight={false}
        renderRightActions={renderButtons}
        onSwipeableOpenStartDrag={swipeStarts}
      >
        {children}
      </Swipeable>
    </View>
  );
}

interface SlidingButtonProps extends Omit<SwipeButton, 'key'> {
  width: number;
  progress: SharedValue<number>;
  from: number;
}

function SlidingButton({color, face, onPress, width, progress, from}: SlidingButtonProps) {
  const sliding = useAnimatedStyle(() => ({transform: [{translateX: from * (1 - progress.value)}]}));
  const press = () => {
    closeRow();
    onPress();
  };
  return (
    <Animated.View style={[{width, backgroundColor: color}, sliding]}>
      <Pressable onPress={press} style={styles.fill} tabIndex={-1}>
        {face}
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  strip: {flex: 1, flexDirection: 'row'},
  fill: {flex: 1},
});
