import {useEffect, useState} from 'react';
import {Animated, Easing, StyleSheet, type GestureResponderEvent, type ViewProps} from 'react-native';
import {GestureHandlerRootView} from 'react-native-gesture-handler';
import {Subject} from 'rxjs';
import {DOUBLE_TAP_MS} from '@/lib/sharedConstants';
import {isWeb} from '@/platform/flags';

/** The longest distance in dp between the two taps of a double tap. */
const REACH = 48;
/** A distance in dp that is longer than any screen. */
const OFF_SCREEN = 10_000;

/** The last tap, with its position in its native window. Undefined if the last touch was a swipe. */
let lastTap: {x: number; y: number; time: number; isCovered?: boolean} | undefined;
const coverRequests = new Subject<void>();

/**
 * Ignores touches at the place of the last tap for a moment. Call this when a tap shows other buttons at the same place.
 * Otherwise the second tap of a double tap could press one of them, such as "Delete". New screens and sheets do this by
 * themselves.
 */
export function coverLastTap() {
  if (lastTap) lastTap.isCovered = true;
  coverRequests.next();
}

/** The view around everything in a native window. The app has one window, and each open sheet has another one. */
export function WindowRoot({children, ...props}: ViewProps) {
  return (
    <GestureHandlerRootView
      {...props}
      onStartShouldSetResponderCapture={noteTouch}
      // An iPhone user who swipes back twice begins at the same place. The second swipe must not get lost.
      onTouchCancel={() => (lastTap = undefined)}
    >
      {children}
      <TapCover />
    </GestureHandlerRootView>
  );
}

/**
 * Stores the position of a touch in `lastTap`. Returns true if no button may react to the touch, because it is the second
 * tap of a double tap. Usually, the cover blocks that tap. But on a busy phone, the tap can come before the cover is on
 * the screen.
 */
function noteTouch({nativeEvent: {pageX: x, pageY: y, timestamp: time}}: GestureResponderEvent) {
  if (lastTap?.isCovered && time - lastTap.time < DOUBLE_TAP_MS) {
    if (Math.max(Math.abs(x - lastTap.x), Math.abs(y - lastTap.y)) < REACH) return true;
  }
  lastTap = {x, y, time};
  return false;
}

/** Covers the place of the last tap when the window opens, and when `coverLastTap` is called. */
export function TapCover() {
  const [cover, setCover] = useState(createCover);
  useEffect(() => {
    const requests = coverRequests.subscribe(() => setCover(createCover()));
    return () => requests.unsubscribe();
  }, []);
  useEffect(() => {
    if (!cover) return;
    // After this time, the native driver moves the cover off the screen. `setTimeout` would be late on a slow phone,
    // because JavaScript is busy with the new screen. Meanwhile, the user couldn't scroll from this place.
    Animated.timing(cover.translateX, {
      toValue: OFF_SCREEN,
      duration: DOUBLE_TAP_MS,
      easing: Easing.step1,
      useNativeDriver: !isWeb,
    }).start();
    const timer = setTimeout(() => setCover(undefined), DOUBLE_TAP_MS);
    return () => clearTimeout(timer);
  }, [cover]);
  if (!cover) return null;
  const {x, y, translateX} = cover;
  return (
    <Animated.View style={[styles.cover, {left: x - REACH, top: y - REACH, transform: [{translateX}]}]} />
  );
}

const createCover = () => lastTap && {...lastTap, translateX: new Animated.Value(0)};

const styles = StyleSheet.create({
  cover: {
    position: 'absolute',
    width: 2 * REACH,
    height: 2 * REACH,
    // Almost invisible. On Android, gestures would reach the views behind a view without a background.
    backgroundColor: '#FFFFFF01',
  },
});
