import {fireEvent} from '@testing-library/react-native';
import {StyleSheet} from 'react-native';
import type {ReactTestInstance} from 'react-test-renderer';
import {TapCover, WindowRoot} from '@/components/WindowRoot';

/** Touches the window that contains this element. Also returns whether the window ignores the touch. */
function touch(element: ReactTestInstance, [pageX, pageY]: readonly number[]) {
  let root = element;
  while (root.type !== WindowRoot) root = root.parent!;
  const [view] = root.findAll(({props}) => props.onStartShouldSetResponderCapture);
  const timestamp = performance.now();
  const isIgnored = view.props.onStartShouldSetResponderCapture({nativeEvent: {pageX, pageY, timestamp}});
  return {root, view, isIgnored};
}

/** Swipes from this place. As on a phone, React Native cancels the touch when the swipe begins. */
export const swipe = (element: ReactTestInstance, from: readonly number[]) =>
  touch(element, from).view.props.onTouchCancel?.();

/**
 * Taps an element at this place. As on a phone, nothing is pressed if the `TapCover` of its window is there, or if the
 * window ignores the touch.
 */
export function tap(element: ReactTestInstance, [x, y]: readonly number[] = [200, 300]) {
  const {root, isIgnored} = touch(element, [x, y]);
  const cover = root.findAllByType(TapCover).at(-1)!; // the last one, because an open sheet has a cover of its own
  const isCovered = cover.children.some(child => {
    const {left, top, width, height} = StyleSheet.flatten((child as ReactTestInstance).props.style);
    return x >= left && x < left + width && y >= top && y < top + height;
  });
  if (!isCovered && !isIgnored) fireEvent.press(element);
}
