import {Image, type ImageProps} from 'expo-image';
import {useReducer, useState} from 'react';
import {usePictureRetry} from './usePictureRetry';

/** A picture from a server. If it fails to load, it's loaded again after the next sync. */
export function Picture({onError, onLoad, ...props}: ImageProps) {
  const [hasFailed, setFailed] = useState(false);
  const [attempt, tryAgain] = useReducer((count: number) => count + 1, 0);
  usePictureRetry(hasFailed, tryAgain);
  return (
    <Image
      key={attempt}
      {...props}
      onError={event => {
        setFailed(true);
        onError?.(event);
      }}
      onLoad={event => {
        setFailed(false);
        onLoad?.(event);
      }}
    />
  );
}
