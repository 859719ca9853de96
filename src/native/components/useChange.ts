import {useEffect, useRef} from 'react';

/** Acts whenever the value becomes another one; not for the one that it starts with. */
export function useChange(value: unknown, act: () => void) {
  const acted = useRef(value);
  useEffect(() => {
    if (acted.current === value) return;
    acted.current = value;
    act();
  });
}
