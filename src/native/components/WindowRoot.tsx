import {useEffect, useState} from 'react';
import {StyleSheet, View, type GestureResponderEvent, type ViewProps} from 'react-native';
import {GestureHandlerRootView} from 'react-native-gesture-handler';
import {Subject} from 'rxjs';
import {DOUBLE_TAP_MS} from '@/lib/sharedConstants';

/** The longest distance in dp between the two taps of a double tap. */
const REACH = 48;

/** The position of the last touch in its native window. */
let lastTouch = {x: 0, y: 0};
const coverRequests = new Subject<void>();

/**
 * Ignores touches at the place of the last tap for a moment. Call this when a tap shows other buttons at the same place.
 * Otherwise the second tap of a double tap could press one of them, such as "Delete". New screens and sheets do this by
 * themselves.
 */
export const coverLastTap = () => coverRequests.next();

/** The view around everything in a native window. The app has one window, and each open sheet has another one. */
export function WindowRoot({children, ...props}: ViewProps) {
  return (
    <GestureHandlerRootView {...props} onStartShouldSetResponderCapture={noteTouch}>
      {children}
      <TapCover />
    </GestureHandlerRootView>
  );
}

function noteTouch({nativeEvent: {pageX, pageY}}: GestureResponderEvent) {
  lastTouch = {x: pageX, y: pageY};
  return false; // the touched button handles the touch
}

/** Covers the place of the last tap when the window opens, and when `coverLastTap` is called. */
export function TapCover() {
  const [place, setPlace] = useState<typeof lastTouch | undefined>(lastTouch);
  useEffect(() => {
    const requests = coverRequests.subscribe(() => setPlace({...lastTouch}));
    return () => requests.unsubscribe();
  }, []);
  useEffect(() => {
    if (!place) return;
    const timer = setTimeout(() => setPlace(undefined), DOUBLE_TAP_MS);
    return () => clearTimeout(timer);
  }, [place]);
  return place && <View style={[styles.cover, {left: place.x - REACH, top: place.y - REACH}]} />;
}

const styles = StyleSheet.create({
  cover: {
    position: 'absolute',
    width: 2 * REACH,
    height: 2 * REACH,
    // Almost invisible. On Android, gestures would reach the views behind a view without a background.
    backgroundColor: '#FFFFFF01',
  },
});
