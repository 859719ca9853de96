import {fireEvent} from '@testing-library/react-native';
import {StyleSheet} from 'react-native';
import type {ReactTestInstance} from 'react-test-renderer';
import {TapCover, WindowRoot} from '@/components/WindowRoot';

/** Taps an element at this place. As on a phone, nothing is pressed if the `TapCover` of its window is there. */
export function tap(element: ReactTestInstance, [x, y] = [200, 300]) {
  let root = element;
  while (root.type !== WindowRoot) root = root.parent!;
  const [view] = root.findAll(({props}) => props.onStartShouldSetResponderCapture);
  view.props.onStartShouldSetResponderCapture({nativeEvent: {pageX: x, pageY: y}});
  const cover = root.findAllByType(TapCover).at(-1)!; // the last one, because an open sheet has a cover of its own
  const isCovered = cover.children.some(child => {
    const {left, top, width, height} = StyleSheet.flatten((child as ReactTestInstance).props.style);
    return x >= left && x < left + width && y >= top && y < top + height;
  });
  if (!isCovered) fireEvent.press(element);
}
