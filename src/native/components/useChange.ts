import {useEffect, useRef} from 'react';

/** Calls `act` with the previous value whenever `value` changes, but not on the first render. */
export function useChange<T>(value: T, act: (before: T) => void) {
  const acted = useRef(value);
  useEffect(() => {
    const before = acted.current;
    if (before === value) return;
    acted.current = value;
    act(before);
  });
}
