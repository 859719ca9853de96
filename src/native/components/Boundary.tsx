import {Component, type ReactNode} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from './Text';

interface Props {
  children: ReactNode;
  /** What stands in the place of children that can't be drawn. */
  instead?: ReactNode;
}
interface State {
  children?: ReactNode;
  hasFailed: boolean;
}

/**
 * To be put around everything that shows what others have sent: a message, a post, a row, a card. When drawing it
 * fails, only this one place is lost, until it is given something new to draw.
 */
export class Boundary extends Component<Props, State> {
  state: State = {hasFailed: false};

  static getDerivedStateFromError = (): Partial<State> => ({hasFailed: true});
  static getDerivedStateFromProps = ({children}: Props, state: State): State | null =>
    children === state.children ? null : {children, hasFailed: false};

  render() {
    const {children, instead = <CantBeShown what="message" />} = this.props;
    return this.state.hasFailed ? instead : children;
  }
}

export const CantBeShown = ({what}: {what: string}) => (
  <Text translate style={styles.row}>{`This ${what} can't be shown`}</Text>
);

/** Around what a sheet holds: the screen under it stays. */
export const SheetBoundary = ({children}: {children: ReactNode}) => (
  <Boundary instead={<CantBeShown what="panel" />}>{children}</Boundary>
);

/** Around a whole screen, with a way out of it. */
export function ScreenBoundary({children, onBack}: {children: ReactNode; onBack?: () => void}) {
  const wayOut = (
    <View style={styles.screen}>
      <Text translate style={styles.title}>
        This screen can&apos;t be shown
      </Text>
      {onBack && (
        <Pressable onPress={onBack} accessibilityRole="button" style={styles.button}>
          <Text translate style={styles.buttonText}>
            Go back
          </Text>
        </Pressable>
      )}
    </View>
  );
  return <Boundary instead={wayOut}>{children}</Boundary>;
}

const styles = StyleSheet.create({
  row: {
    paddingVertical: 8,
    paddingHorizontal: 16,
    fontSize: normalize(14),
    fontStyle: 'italic',
    color: colors.zolvaGray,
  },
  screen: {flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, backgroundColor: 'white'},
  title: {fontSize: normalize(16), color: colors.color_202124},
  button: {minHeight: 44, paddingHorizontal: 20, justifyContent: 'center'},
  buttonText: {fontSize: normalize(16), fontWeight: '600', color: colors.blue},
});
