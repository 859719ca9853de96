import {useEffect, type RefObject} from 'react';
import type {TextInput} from 'react-native';
import {focusedField} from '@/platform/focusedField';

const FOCUS_DELAY_MS = 100;

/** Focuses a field shortly after its screen has opened, unless the user has focused another field by then. */
export function useFirstFocus(input: RefObject<TextInput | null>, isWanted = true) {
  useEffect(() => {
    if (!isWanted) return;
    const before = focusedField();
    const timer = setTimeout(() => {
      const now = focusedField();
      if (!now || now === before) input.current?.focus();
    }, FOCUS_DELAY_MS);
    return () => clearTimeout(timer);
  }, [input, isWanted]);
}
