import {useEffect, useRef} from 'react';

/** Acts whenever the value becomes another one; not for the one that it starts with. */
export function useChange<T>(value: T, act: (before: T) => void) {
  const acted = useRef(value);
  useEffect(() => {
    const before = acted.current;
    if (before === value) return;
    acted.current = value;
    act(before);
  });
}
