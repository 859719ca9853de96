import type {ReactNode} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {KeyboardAwareContainer} from '@/components/KeyboardAwareContainer';
import {OverlayLoader} from '@/components/OverlayLoader';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {AuthHeader} from './AuthHeader';

interface Props {
  /** Without a title the app's logo and name stand on top. */
  title?: string;
  backAction?: () => void;
  /** In place of the bar with the title. */
  header?: ReactNode;
  /** Covers the screen while the server is asked. */
  isWaiting?: boolean;
  children?: ReactNode;
  /** The last of the content, at the bottom where there is room to spare. */
  footer?: ReactNode;
  /** The main button: always in sight, above the keyboard. */
  button?: ReactNode;
}

/** The frame of the sign-in screens: it scrolls where a small phone has no room for everything. */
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
        keyboardShouldPersistTaps="handled"
      >
        {children}
        <View style={styles.footer}>{footer}</View>
      </ScrollView>
      {button && <View style={[authScreenStyles.globalInnerRootStyle, styles.button]}>{button}</View>}
    </KeyboardAwareContainer>
    <OverlayLoader visible={isWaiting} color={colors.blue} />
  </SafeAreaView>
);

/** The content below the header fills the screen at least. */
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
