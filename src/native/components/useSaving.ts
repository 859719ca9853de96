import {useCallback, useRef, useState} from 'react';

/**
 * Remembers whether a form is being sent. Render the form with `isBeingSent`. Everything else needs `isSaving`, because
 * a busy phone can render late: the second tap of a double tap may come before that, and so may the response that closes
 * the form. `DiscardGuard` would then ask whether to discard the input.
 */
export function useSaving() {
  const [isBeingSent, setBeingSent] = useState(false);
  const isSaving = useRef(false);
  const setSaving = useCallback((isOn: boolean) => {
    isSaving.current = isOn;
    setBeingSent(isOn);
  }, []);
  return {isBeingSent, isSaving, setSaving};
}
