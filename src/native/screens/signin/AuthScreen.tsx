import type {ReactNode} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {KeyboardAwareContainer} from '@/components/KeyboardAwareContainer';
import {OverlayLoader} from '@/components/OverlayLoader';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {AuthHeader} from './AuthHeader';

interface Props {
  /** If there is no title, the header shows the app's logo and name. */
  title?: string;
  backAction?: () => void;
  /** Replaces the default header. */
  header?: ReactNode;
  /** Whether to cover the screen with a loader during a request. */
  isWaiting?: boolean;
  children?: ReactNode;
  /** Shown after the content, at the bottom of the screen if there is room. */
  footer?: ReactNode;
  /** The main button. It stays visible above the keyboard. */
  button?: ReactNode;
}

/** The layout of the sign-in screens. The content scrolls if it is taller than the screen. */
export const AuthScreen = ({
  title,
  backAction,
  header,
  isWaiting = false,
  children,
  footer,
  button,
}: Props) => (
  <SafeAreaView style={styles.screen}>
    <KeyboardAwareContainer style={styles.fill}>
      {header ?? <AuthHeader appName={!title} currentScreenName={title} backAction={backAction} />}
      <ScrollView
        style={styles.fill}
        contentContainerStyle={[authScreenStyles.globalInnerRootStyle, !!button && styles.aboveButton]}
      >
        {children}
        <View style={styles.footer}>{footer}</View>
      </ScrollView>
      {button && <View style={[authScreenStyles.globalInnerRootStyle, styles.button]}>{button}</View>}
    </KeyboardAwareContainer>
    <OverlayLoader visible={isWaiting} color={colors.blue} />
  </SafeAreaView>
);

/**
 * Shared with screens that don't use `AuthScreen`. The content is at least as tall as the space below the
 * header.
 */
export const authScreenStyles = StyleSheet.create({
  globalInnerRootStyle: {
    flexGrow: 1,
    width: '100%',
    maxWidth: 480,
    alignSelf: 'center',
    paddingHorizontal: normalize(16),
    paddingTop: normalize(20),
    paddingBottom: normalize(10),
  },
});

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  fill: {flex: 1},
  aboveButton: {paddingBottom: 0},
  footer: {marginTop: 'auto', paddingTop: 4},
  button: {flexGrow: 0, paddingTop: 0},
});
