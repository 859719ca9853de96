import {createContext, useContext, type ReactNode} from 'react';
import {Pressable, StyleSheet, View, type PressableProps, type StyleProp, type ViewStyle} from 'react-native';
import {isViewDisable, type TemplateProps} from './templateProps';

const Live = createContext(true);
export const useIsLive = () => useContext(Live);

/** Around a template that reacts only in the newest answer and on a screen of its own. */
export const LiveArea = ({children, ...props}: TemplateProps & {children: ReactNode}) => (
  <Live.Provider value={!isViewDisable(props)}>{children}</Live.Provider>
);

interface Props extends Omit<PressableProps, 'style' | 'children'> {
  /** Without it nothing can be touched. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Everything in a template that can be touched, as long as the template takes touches. */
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
  /** Without it only what stands inside can be touched. */
  onPress?: () => void;
  /** Stands for the row with screen readers, which can't reach buttons inside a button. */
  head: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** With buttons of their own. */
  children?: ReactNode;
}

/** A row that can be touched everywhere, with buttons in it. */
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
