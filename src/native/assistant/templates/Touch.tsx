import {createContext, useContext, type ReactNode} from 'react';
import {Pressable, StyleSheet, View, type PressableProps, type StyleProp, type ViewStyle} from 'react-native';
import {isViewDisable, type TemplateProps} from './templateProps';

const Live = createContext(true);
const useIsLive = () => useContext(Live);

/** Wraps a template that reacts to taps only in the newest answer or on a full screen. */
export const LiveArea = ({children, ...props}: TemplateProps & {children: ReactNode}) => (
  <Live.Provider value={!isViewDisable(props)}>{children}</Live.Provider>
);

interface Props extends Omit<PressableProps, 'style' | 'children'> {
  /** Without this callback the content ignores taps. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A part of a template that reacts to taps. `LiveArea` disables it in older answers. */
export function Touch({onPress, style, children, ...props}: Props) {
  const isLive = useIsLive();
  if (!onPress) return <View style={style}>{children}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      {...props}
      disabled={!isLive}
      onPress={onPress}
      style={({pressed}) => [style, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  );
}

interface RowProps {
  /** Without this callback only the buttons inside the row react to taps. */
  onPress?: () => void;
  /**
   * The part that screen readers press. If the whole row was a button, they wouldn't find the buttons inside
   * it.
   */
  head: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** More content of the row, which may contain buttons. */
  children?: ReactNode;
}

/** A row that reacts to taps everywhere, and that can contain buttons. */
export function TouchRow({onPress, head, style, children}: RowProps) {
  const isLive = useIsLive();
  const content = (
    <>
      <Touch onPress={onPress}>{head}</Touch>
      {children}
    </>
  );
  if (!onPress) return <View style={style}>{content}</View>;
  return (
    <Pressable accessible={false} focusable={false} disabled={!isLive} onPress={onPress} style={style}>
      {content}
    </Pressable>
  );
}

const styles = StyleSheet.create({pressed: {opacity: 0.6}});
