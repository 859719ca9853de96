import {useState} from 'react';
import {useChange} from './useChange';

/**
 * Returns a function that calls `act` after the next render. Use it for buttons that send a typed text: if a
 * phone is busy, it reports the last letter and the tap together, before React has rendered the letter. Then
 * `act` would send the text without it. For a double tap that is reported together, `act` is called once.
 */
export function useAfterRender(act: () => void): () => void {
  const [calls, setCalls] = useState(0);
  useChange(calls, () => act());
  return () => setCalls(calls + 1);
}
