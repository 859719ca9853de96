import {useEffect, type ReactNode} from 'react';
import {ScrollView, StyleSheet, type ScrollViewProps} from 'react-native';
import {dismissKeyboard} from '@/platform/dismissKeyboard';
import {KeyboardAwareContainer} from './KeyboardAwareContainer';

interface Props {
  /** It rests meanwhile: what was typed now would be lost when the form closes. */
  isBeingSent: boolean;
  contentContainerStyle: ScrollViewProps['contentContainerStyle'];
  children: ReactNode;
}

/** The fields of a form, clear of the keyboard. */
export function FormBody({isBeingSent, contentContainerStyle, children}: Props) {
  useEffect(() => {
    if (isBeingSent) dismissKeyboard();
  }, [isBeingSent]);
  return (
    <KeyboardAwareContainer style={[styles.fill, isBeingSent && styles.resting]}>
      <ScrollView
        bounces={false}
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={contentContainerStyle}
      >
        {children}
      </ScrollView>
    </KeyboardAwareContainer>
  );
}

const styles = StyleSheet.create({
  fill: {flex: 1},
  resting: {opacity: 0.5, pointerEvents: 'none'},
});
