import {useReducer, useState} from 'react';

/**
 * Like `useState`, but `current` is always the latest value. Use it for what the user has ticked: on a busy
 * phone, React applies several taps together, so a button would otherwise report an earlier state.
 */
export function useLatest<Value>(initial: () => Value) {
  const [, render] = useReducer((count: number) => count + 1, 0);
  const [latest] = useState(() => ({
    current: initial(),
    set(value: Value) {
      latest.current = value;
      render();
    },
  }));
  return latest;
}
