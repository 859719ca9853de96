import {Component, type ReactNode} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Text} from './Text';

interface Props {
  children: ReactNode;
  /** Shown if rendering the children throws an error. */
  instead?: ReactNode;
}
interface State {
  children?: ReactNode;
  hasFailed: boolean;
}

/**
 * Put this around every message, post, row or card that shows data of other people. If rendering throws, only
 * this part is replaced by a notice. It renders again when it gets new children.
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

/** An error boundary for the content of a sheet. The screen below the sheet keeps working. */
export const SheetBoundary = ({children}: {children: ReactNode}) => (
  <Boundary instead={<CantBeShown what="panel" />}>{children}</Boundary>
);

/** An error boundary for a whole screen. It shows a button that leads back. */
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
