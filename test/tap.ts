import {fireEvent} from '@testing-library/react-native';
import {StyleSheet} from 'react-native';
import type {ReactTestInstance} from 'react-test-renderer';
import {TapCover, WindowRoot} from '@/components/WindowRoot';

/** Touches the window that contains this element. Returns the window and its outermost view. */
function touch(element: ReactTestInstance, [pageX, pageY]: readonly number[]) {
  let root = element;
  while (root.type !== WindowRoot) root = root.parent!;
  const [view] = root.findAll(({props}) => props.onStartShouldSetResponderCapture);
  view.props.onStartShouldSetResponderCapture({nativeEvent: {pageX, pageY}});
  return {root, view};
}

/** Swipes from this place. As on a phone, React Native cancels the touch when the swipe begins. */
export const swipe = (element: ReactTestInstance, from: readonly number[]) =>
  touch(element, from).view.props.onTouchCancel?.();

/** Taps an element at this place. As on a phone, nothing is pressed if the `TapCover` of its window is there. */
export function tap(element: ReactTestInstance, [x, y]: readonly number[] = [200, 300]) {
  const {root} = touch(element, [x, y]);
  const cover = root.findAllByType(TapCover).at(-1)!; // the last one, because an open sheet has a cover of its own
  const isCovered = cover.children.some(child => {
    const {left, top, width, height} = StyleSheet.flatten((child as ReactTestInstance).props.style);
    return x >= left && x < left + width && y >= top && y < top + height;
  });
  if (!isCovered) fireEvent.press(element);
}
