import type {ReactNode} from 'react';
import {View, type AccessibilityProps} from 'react-native';
import {isIOS, isWeb} from '@/platform/flags';

export interface SpokenAction {
  /**
   * "activate" stands for a double tap, "longpress" for a double tap whose second tap is held. Actions with
   * other names are offered in a menu of the screen reader.
   */
  name: string;
  label: string;
  act: () => void;
}

/** Returns the props of an accessible element on which screen readers can run these actions. */
export function spokenActions(actions: readonly SpokenAction[]): AccessibilityProps {
  // On iOS, `onAccessibilityTap` reports a double tap. An "activate" action would also appear in the menu.
  const tap = isIOS ? actions.find(({name}) => name === 'activate') : undefined;
  return {
    accessibilityActions: actions.filter(action => action !== tap).map(({name, label}) => ({name, label})),
    onAccessibilityAction: ({nativeEvent}) =>
      actions.find(({name}) => name === nativeEvent.actionName)?.act(),
    ...(tap && {onAccessibilityTap: tap.act, accessibilityHint: tap.label}),
  };
}

/**
 * Returns props with which screen readers can press a button that other controls may cover. Without them,
 * VoiceOver would touch the centre of the button, and press the control that covers it.
 */
export const spokenPress = (act: () => void, label: string) =>
  spokenActions([{name: 'activate', label, act}]);

/** Returns props with which screen readers can run the action of a long press. */
export const spokenLongPress = (act: (() => void) | undefined, label = 'Options') =>
  spokenActions(act ? [{name: 'longpress', label, act}] : []);

interface Props {
  /** Spoken instead of the texts inside. */
  label?: string;
  /** If this is empty, only the children are rendered. */
  actions: readonly SpokenAction[];
  children: ReactNode;
}

/**
 * Makes a text one element for screen readers, on which they can run actions. The text alone isn't enough,
 * because iOS stores its position on the screen. After scrolling, a double tap on the text would press
 * whatever is at the old position.
 */
export const SpokenArea = ({label, actions, children}: Props) =>
  isWeb || actions.length === 0 ? (
    children
  ) : (
    <View accessible accessibilityLabel={label} {...spokenActions(actions)}>
      {children}
    </View>
  );
