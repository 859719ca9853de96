import {useEffect, type ReactNode} from 'react';
import {ScrollView, StyleSheet, type ScrollViewProps} from 'react-native';
import {dismissKeyboard} from '@/platform/dismissKeyboard';
import {KeyboardAwareContainer} from './KeyboardAwareContainer';

interface Props {
  /**
   * Whether the form is being saved. Its fields are disabled then, because the form closes afterwards and
   * later changes would be lost.
   */
  isBeingSent: boolean;
  contentContainerStyle: ScrollViewProps['contentContainerStyle'];
  children: ReactNode;
}

/** The scrolling part of a form. The keyboard doesn't cover its fields. */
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
